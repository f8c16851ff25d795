#pragma once
#include "engine/core/ordered_map.h"
#include "game/monetisation/offers/base_offer_expert.h"

namespace zr {

struct BeginnerGiftPackConfigTemplate;

/// A chain whose steps are the rows of a table. A step is open until it is bought or its offer's time is over; after a
/// cool-down its row names the next one.
class ChainOfferExpert : public BaseOfferExpert {
public:
    using Step = BeginnerGiftPackConfigTemplate;
    static constexpr int FIRST_CONFIG_ID = 1;

    bool tryOpen() override;
    std::string getOfferCCB(const BeginnerSaveConfig& data) const override;

    virtual BeginnerSaveConfig* getLatestOpenedData() const = 0;
    bool isCoolingDown(const BeginnerSaveConfig& entry) const { return timeOf(entry) < getCoolDownEnd(entry); }
    int64_t getCoolDownEnd(const BeginnerSaveConfig& entry) const;
    const Step* getLocalConfig(const std::string& localid) const { return localConfig.get(localid); }

protected:
    bool _isOfferOpen(const BeginnerSaveConfig& entry) const override;
    bool _isOpen() override { return _getOpeningOffer() != nullptr; }
    BeginnerSaveConfig* _getOpeningOffer() override;

    void addStep(const Step& row);  ///< when it belongs to this chain
    virtual void addEntry(const BeginnerSaveConfig& entry);
    virtual void onLastStepOver() {}

private:
    const Step* stepOf(const BeginnerSaveConfig& entry) const;
    bool _canOpen(const SpecialOfferConfig& config) const;
    engine::OrderedMap<std::string, const Step*> localConfig;
};

/// The gift packs of a new player; the chain ends.
class BeginnerOfferExpert : public ChainOfferExpert {
public:
    BeginnerOfferExpert();
    void Init() override;
    bool tryOpen() override { return !hasFinished() && ChainOfferExpert::tryOpen(); }
    bool hasFinished() const;
    BeginnerSaveConfig* getLatestOpenedData() const override;  ///< of the highest step

protected:
    void addEntry(const BeginnerSaveConfig& entry) override;
    void onLastStepOver() override;
};

/// The packs that last a while; the chain loops.
class LimitLoopOfferExpert : public ChainOfferExpert {
public:
    LimitLoopOfferExpert();
    void Init() override;
    BeginnerSaveConfig* getLatestOpenedData() const override;
};

}
