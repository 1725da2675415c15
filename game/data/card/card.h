// A card of either kind as one value: what the design says of it and, if it is owned, what the player has made of it.
// Every screen, sort and preview is written for this; the two kinds of records are for the wire. It points at nothing,
// so it may be kept, and a changed copy is a preview. A card that the design tables don't know is the empty one.
#pragma once

#include <string>
#include <vector>

#include "game/data/card/ability_utility.h"
#include "game/data/card/card_status_calculator.h"
#include "game/data/master/cards.h"
#include "game/data/user/cards.h"

using CardStats = std::array<int, 4>;  // by CardStatusCalculator::StatusType: HP, attack, defense, agility

struct Card {
    using CardType = ::CardType;
    // What the list of cards is for.
    enum class ViewType { DEFAULT, SELECT_PROTECT, SELECT_SELL, REINFORCE, EVOLUTION, LIMITBREAK };

    static constexpr int twins = 500;  // the character who is two
    static constexpr int firstTwin = 13, secondTwin = 14;

    static Card Of(const TrnTovCardData& owned);
    static Card Of(const TrnSceneCardData& owned);
    static Card Of(CardType type, int mstId);  // as it is when new, and nobody's
    // The cards of a reply, unit cards first, without those that the design tables don't know.
    static std::vector<Card> All(const std::vector<TrnTovCardData>& units,
                                 const std::vector<TrnSceneCardData>& scenes = {});

    explicit operator bool() const { return mstId != 0; }
    bool IsUnit() const { return type == CardType::TOV; }
    bool Is(const Card& other) const { return type == other.type && id == other.id && mstId == other.mstId; }

    int MaxLevel() const;  // with its limit breaks
    CardStats StatsAt(int atLevel) const;
    CardStats MaxStats() const;  // at MaxLevel(); may be one less than StatsAt says for that level
    CardStats DesignStats(ParamIndex place) const;
    AbilityText Ability() const { return AbilityUtility::Describe(abilityId, abilityValues); }
    Card NextStage() const;  // the design of what it evolves into; empty after the last stage

    std::string PictureName() const { return "card_" + resourceName; }
    std::string IconName() const { return "icon_" + resourceName; }
    std::string ListName() const { return "list_" + resourceName; }
    std::string HomeName() const { return "home_" + resourceName; }
    std::string PlateName() const;
    std::string WeaponName(int number) const;  // from 1; a locked one's until the card has reached that stage
    int VoiceCharacter() const { return SpeakerFor(characterId); }
    static int SpeakerFor(int characterId);  // for the pair one of the twins speaks, by chance

    CardType type = CardType::TOV;
    int mstId = 0;
    std::string name;  // appellative and name
    std::string resourceName, creatorName;
    int rarity = 0, evolution = 0;
    int attribute = 0;              // 0 on scene cards
    int characterId = 0;            // whose it is; of a scene card, whose plate and voice it has
    std::vector<int> characterIds;  // whom it suits
    int tovId = 0, abilityId = 0, scenarioId = 0;
    int defaultMaxLevel = 0;  // before limit breaks
    bool isAlmighty = false;
    std::array<ParamList, 4> params{};

    int id = 0;  // among the player's cards of its kind; 0: not owned
    int level = 0, exp = 0, limitBreaks = 0, abilityLevel = 0;
    CardStats stats{}, boostedStats{};  // as the server says; boosted by a strong bond
    std::vector<int> abilityValues;
    int energy = 0;  // what its sale yields
    bool isProtected = false, isInDeck = false, isNew = false;
};
