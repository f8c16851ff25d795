#pragma once
#include <map>
#include <string>

class TestGame;

namespace playtest {

/// For whoever has to find out why a game stands still: the open popups, and all that lies where a tap is expected.
std::string describeScreen();

/// What must hold in every game, whatever is played. A rule that breaks fails the job.
class Watch {
public:
    /// No balance is negative; passed levels, stars and upgrades have not gone back since the last look.
    void look();
    /// Without input, something that leads on can be tapped within 10 s. At rest on the map, displayed and actual
    /// balances are equal, but for coins that wait for the next arrival, and this one has ended.
    void comeToRest(TestGame& game);

private:
    std::map<std::string, int> reached_;
};

}
