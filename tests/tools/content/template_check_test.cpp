#include "engine/data/files.h"
#include "game/game.h"
#include "tests/support/test_engine.h"
#include "tests/support/test_folder.h"
#include "tools/content/build.h"

TEST(TemplateCheck, RefusesALabelWhoseTextDoesNotExist) {
    const TestFolder folder;
    engine::files::write(folder / "Sign.prefab", R"({"name": "Sign", "components": [
        {"type": "Text", "text": "Lbl_PopupPower_title"},
        {"type": "Text", "text": "Lbl_Sign_open"}]})");
    TestEngine game({.classes = zr::registerGame, .content = {folder, CONTENT_FOLDER}});
    testing::internal::CaptureStderr();
    content::Report report;
    content::checkTemplates(report);
    const std::string faults = testing::internal::GetCapturedStderr();
    EXPECT_EQ(report.errors(), 1) << faults;
    EXPECT_NE(faults.find("Sign.prefab:3: there is no text \"Lbl_Sign_open\""), std::string::npos) << faults;
}
