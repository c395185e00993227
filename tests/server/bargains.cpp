// What lords pay, gain and keep.
#include "engine/time.h"
#include "game/config/ids.h"
#include "game/core/rows.h"
#include "server/activities.h"
#include "server/pieces.h"
#include "server/purse.h"
#include "server/today.h"
#include "tests/server/kept_game.h"

namespace {

using namespace server;

// Each row is what a lord does, step by step, and what comes of it. To add one, write "?" for what you don't know: the test says it.
//   buyX 5, 2 = -10|50 +113|1     a command with its arguments, what he has less of then and what more; "ok": neither, "no": he is refused
//   again = +..                   the same command, where luck decides about the rest
//   getX 5 .2.1.end = +86400      a part of an answer; a time counts from now
//   has 10|50; is vip 5           he is given that; his record says so, or another one: is arena left 2
//   with 100 friends              so many people stand in that list of his
//   in 600; at 18; away 600       so many seconds pass, or all until that hour; he leaves the game for so long
//   in 600 = +1|..                what he has less and more then; without "=" it isn't looked at
//   buyX {getX .2.id}             an argument that an answer names
//   as beginner                   who he is, if not "rich"; who has been there once is another lord for all others
// Every activity runs. When the game has been closed and opened again, he still has all that, and the last part is the same.
constexpr const char* kRows[] = {
    // the city
    "addBuildingTeam 1 = -10|200; addBuildingTeam 2 = -10|1000; getBuildingTeamInfo .2.2.team_endts = +1296000",
    "has 11025|1; addBuildingTeam 5 = -11025|1; again = no; addBuildingTeam 3 = no; getBuildingTeamInfo .2.2.team_endts = +1209600",
    "doBuildingLvUp 13, 0 = -1|210000 -2|260000; useAdvaceItem 13001, 0, 1, 13 = -13001|1; getBuildingTeamInfo .2.2.end_ts = +1914",
    "doBuildingLvUp 13, 0 = -1|210000 -2|260000; BuildingLvUpNowCharge 13 = -10|74; again = no",
    "unLockResBuilding 113 = -30005|10; again = no",
    "doTax = +1|..; again = +1|..; again = +1|..; again = +1|..; again = no; in 3600; again = +1|..; again = no",
    "doLockCastleByGold 1 = -10|80; doLockCastleByGold 2 = -10|200; doLockCastleByGold 3 = no; getPlayerInfo .2.protect_ts = +122400",
    "employTalent 3003, 1 = -1|8000; employTalent 3008, 2 = -10|160; employTalent 3009, 2 = no; getGovInfo .7.1.ts = +259200",
    "employTalent 1008, 1 = ok; employTalent 1008, 2 = -10|160; getIronEquipInfo .2.1.ts = +478800",
    "clearWallCD = -10|13; again = no; employWallHero = ok; again = no; getWallbuildingInfo .3.ts = +1800",
    "cureWallHeros 3 = -1|21000; again = no; trainingWallHero 2 = -10|60; again = no",
    "doBuyCard 9 = -10|680 +10011|3; again = no; in 86400; doBuyCard 1 = -1|..",
    "doBale 2 = -2|50000 +13001|2; again = -10|20 -2|100000 +1001|5; again = -..; again = -..; again = -..; again = no; doBale 3 = -3|50000 +11004|1",
    "doResTransactionInfo 7 = -1001|20 +2007|1; again = no",
    "gainProOutPut 1 = +1101|6; again = no; doProduce 1, 2001, 1 = -1|4000 -2001|1 -3|6000 -4|4000; again = no",
    "addProduceTeamByGold = -10|2000; again = -10|10000; again = no; getUserPeopleInfo .3.7.pos = 103",
    "SoldierBuyNow 21 = -10|40; again = no; gainSoldiers 21 = +301|900; again = no",
    "doSoldierBuy 1, 9, 21 = -3|24118; cancelSoldierWaitTeam 1, 21 = +3|24118; again = no",
    "doSoldierBuy 1, 9, 21 = -3|24118; again = -3|24118; in 86400; getRunningBuilding = +301|5285; gainSoldiers 21 = +301|4385",
    "promoteBarrByGold 21 = -10|350 +15001|1; again = -10|400 +15001|1; promoteBarrBuyTm 21 = -1|17000; again = -1|25000",
    "goFinishTechNow = -10|268; again = no; gainTech = ok; again = no; addRes2Tech 706 = -1|170000 -3|1000000; again = no",
    "talentFreeTechRearch = ok; again = no; getRunningBuilding .2.2.leftTime = 6800",
    "combEquip 101 = -1|400 -6003|3; again = no; combEquipImmediately = -10|1; gainCombEquip = +100|101; again = no",
    "useDropFreeAcc 1, 14 = ok; again = no; BuildingLvUpNowFree 14 = no; getBuildingTeamInfo .2.1.end_ts = +5100",
    "openMilitaryTaskNextStep = ok; activeMilitary = ok; again = no; getMilitaryInfo3 .2.mid = 5",
    "has 3|9999999; doSoldierBuy 1, 9, 21 = -3|24118; again = -3|24118; again = -3|24118; again = -3|16198; again = no",
    // heroes and ladies
    "washHero 2000304, 2 = -10|100; washHero 2000304, 100 = -11020|1; washHero 2000304, 1 = ok; getHeroWashInfo .2.cur_count = 10",
    "is ugold 199; visitBrilliantHero 0 = +..; again = no; visitBrilliantHero 1 = no; in 28800; visitBrilliantHero 0 = +..; again = no",
    "visitBrilliantHero 100 = -11018|1 ..; visitBrilliantHero 10 = -10|1800 ..; getHeroVisitInfo .2.total_visit = 16",
    "addMilitaryGroundSeat = -10|500; again = -10|1000; getMilitaryGroundInfo .2.next.id = 5",
    "buyHeroSkin 1 = -68|30 +402|1; again = no; buyHeroSkin 4 = -10|2000 +402|4",
    "doSeasonEmployStateHero 1000101 = -1|1000000 -11017|20 +200|1000101; again = no",
    "visitSeasonStateHero 1000302 = -74|20; again = no; visitSeasonStateHeroByFemaleHero 1000303 = -74|10",
    "purchaseStargazeStuff = -10|80 +902|100; doStargaze 1 = -902|10 +901|..",
    "combineHeroStar 10013005, \"10013007\" = no; combineHeroStar 10013005, \"10013034\" = -901|201",
    "doFemaleShopSwap 1 = -10|200 +3007|5; again = no; refreshFemaleShop = -10|50; again = -10|100; in 86400; again = ok; again = -10|50",
    "getMarketReward = +..; again = ok; doMarketVisitByCount 1, 5 = no; doMarketVisitByCount 1, 4 = ok; again = no",
    "getMarketReward = +..; doMarketVisitByCount 2, 10 = -10|200 +4001|2; doMarketVisitByCount 2, 5 = no; "
    "doMarketInnerInfoVisit 10 = -10|400 ..",
    "doMarketInnerForceVisit 8 = -10|2000; getMarketInnerInfo .2.fhid = 8",
    "gainChipStoryReward 7 = +3007|5; again = no; rollBackFemale 8 = -10|100; again = no; getFemaleHeroInfos .2.7.fh_flv = 6",
    "doHeroSonLeaveHome 10 = +200|2000102; again = no; in 3600; addFemaleHeroFriendShip 13 = ok; again = no",
    "has 3009|100; combineFemaleHeroPiece 9 = -3009|60 +250|9; again = no; upgradeFemaleHeroQua 9 = -3009|40; getFemaleHeroInfos .2.11.fh_qua = 4",
    "addFemaleHeroFriendShipByItem 12, 4021, 20, 1 = no; addFemaleHeroFriendShipByItem 12, 4021, 20, 2 = -10|10 -4021|18",
    "upgradeFemaleHeroSkill 13, 40 = -4002|1 -902|30; getFemaleHeroSkillInfo 13 .2.1.skill_lv = 3",
    "turnToMightyHero 2000306, \"10010050,10010051,10010052,10010053,10010054,10010055\" = -100|125 -100|126 -100|127 -100|128 -100|129 -100|130; "
    "again = no; getHeroDetail 2000306 .2.mighty_type = 1",
    "addStateHeroLoyalty 1000201 = -10|50; again = -10|50; again = no; getHeroDetail 1000201 .2.loyalty = 100",
    "doHeroBreakup 2000201 = -11017|40; visitSecretHero 1 = -10|800 ..; visitSecretHero 10 = -10|6800 ..; "
    "addHeroWallDefendSoldierByGold 2000205 = -10|20; again = no",
    // what he has
    "buyWeaponPiece 1 = -10|50 +5001|1; doWeaponLv 1 = -4|12400; advanceWeaponCreate 3 = -10|2660; again = no; getWeaponInfo .2.3.create_ts = +0",
    "doBagLvUp 1 = -10|100; again = -10|120; doBagLvUp 2 = no; getBagInfo 1 .2.maxCell = 140",
    "sellItem 1001, 2 = -1001|2 +1|200; sellItem 1001, 9999 = no; sellUserEquip 10010034 = -100|131 +18|..; again = no",
    "doMilitaryBooksShopBuy 1, 8 = -10|160 +7001|100; again = no; doMilitaryBooksShopBuy 2, 3 = -7002|20 +7001|500; again = no",
    "refreshMilitaryBooksMainShop = -10|10; again = -10|10; again = -10|10; again = no",
    "upgradeMilitaryBook 10012004 = -7001|12; again = -7001|14; getAllMilitaryBooksInfo .2.0.1.lv = 5",
    "reflashWash 10010034, 2 = -10|5; reflashWash 10010034, 1 = -19|1; in 600; getWashInfo .2.w_cur_num = 5",
    "equipGoldWashSecret 10010034 = ok; again = -10|200",
    "doSeasonTalismanRefine 10011006 = -111|3; doSeasonTalismanSecretRefine 10011005 = -112|4; again = no",
    "as season; recastEquip 10080001, 10080034 = -100|131 -4|200000 -6011|3 -6012|2; recastEquipImmediately = -10|240; gainRecastEquip = ok; "
    "again = no; getHeroDetail 2000304 .2.h_atk = 7263",
    "as season; recastEquip 10080035, 10080036 = -100|125 -4|200000 -6011|3 -6012|2; in 86400; has 4|200000,6011|3,6012|2; "
    "recastEquip 10080001, 10080034 = -100|131 -4|200000 -6011|3 -6012|2; getUserEquip .2.1.e_recast = 1",
    "doSeasonTalismanDisassemble 10011004 = -110|11 +111|4 +112|1; again = no; recastMilitaryBooks \"10012004\" = no; "
    "recastMilitaryBooks \"10012005\" = ..; again = no; getItemCount 7001 .2 = 2160",
    "has 14011|2; useItem 14011, 2 = -14011|2; useItem 14011, 1 = no; getPlayerInfo .2.vip_ts = +1382400",
    "has 11003|2; useItem 11003, 2 = -11003|2; getUserBuffInfo .2.3.end_ts = +172800",
    // what he buys and is given
    "as beginner; doOfficeLvUp = no; has 18|99; again = -1|1800 -18|90; getPlayerInfo .2.uoffice_lv = 1",
    "as beginner; has 10|999; buyUserTili = +13|100; again = -10|50 +13|100; again = -10|100 +13|100; again = -10|100 +13|100; again = no; "
    "in 600; getUserTili = ok",
    "changeUserNameOnly \"ab\", 2 = -10|300; again = no; changeUserNameOnly \"cd\", 1 = -14005|1",
    "getCdkeyGift \"KELVORA\" = +10|200 +14002|2; again = no",
    "buyGoldShopSellsByCount 11001, 3 = -10|150 +11001|3; buyGoldShopSellsByCount 11001, 0 = no; buyGoldShopSellsByCount 11001, 1000 = no",
    "buyPointShopItemByCount 1, 2 = -40|40 +14009|10; buyPointShopItemByCount 3, 1 = -40|30 +14002|1; again = no",
    "buyVipShopItemGold 316, 1 = -10|160; again = -10|160; getPlayerInfo .2.vip_talent.2.ts = +374400",
    "buyVipShopItemFree 1, 2 = no; buyVipShopItemFree 1, 1 = +1|500000; again = no",
    "buyVipShopItemGold 1, 2 = -10|110 +1|1000000; getVipShopInfo .2.1.normal_buy = 4",
    "buyVipGift 12 = -10|480 +11017|30 +11020|12 +13002|24 +14007|12 +16005|1; again = no; as beginner; addBuildingTeam 3 = ok; again = no",
    "buyVipGift 4, 1 = -10|480 +2033|1 +6005|10 +6009|3; again = no; buyVipGift 1020, 1 = -10|500; again = no",
    "getBranchTaskReward 1590 = +11017|10 +14009|27; again = no; getTaskReward 1, 100030 = +16004|10 +18|6000 +2013|2 +2014|2; again = no",
    "is ulevel 127; getLvTaskReward = +10|20 +13001|3; again = +10|20 +14002|1; again = no",
    "delMail \"101\" = no; getMailReward 101 = +16001|1; again = no; lockMail 101 = ok; delMail \"101\" = no",
    "as beginner; getSysStagingData = +13001|2 +14001|1; again = ok",
    "as newcomer; away 36000; doAct150Reward = ..; in 6; getMailReward {getMailsInfoInit2 .2.1.mid} = +10|50 +13001|3 +14009|3; again = no; "
    "away 86400; doAct150Reward = ..; in 6; getMailReward {getMailsInfoInit2 .2.1.mid} = +10|30 +13001|2",
    "finishFBAct102 = ok; getFBAct102Reward = +10|20; finishFBAct102 = ok; getFBAct102Reward = no",
    "finishFBAct1001 = ok; getFBAct1001Reward = +1|2000; finishFBAct1001 = ok; getFBAct1001Reward = no; in 86400; again = +1|2000",
    // the map and the state
    "getTargetInfo 261, 264, 1 = -1|28380; sendMailToUser 2004, \"hi\" = -10|2; chat 2, 100, 0, \"hi\" = no-14001|1",   // a chat has no answer
    "doUserMapResCollect 1 = ok; gainUserMapResCollect 1 = no; in 300; again = +1|50000; again = no",
    "doUserMapResCollect 3 = -2|7500; again = no",
    "doEmployMissonHero 4, 1 = +200|2000044; again = no; doEmployMissonHero 4, 2 = -10|50 +200|2000043; again = no",
    "getStateDayReward 1 = +1|50000 +16002|1; again = no; getStateDayReward 3 = no; getStateTaskReward 3 = +16004|1 +18|240; again = no; "
    "in 86400; getStateTaskInfo .3.2.get_reward = 0",
    "doStateBuild = -1|46000 -2|46000 -3|36000 +18|40; again = -1|51000 -2|51000 -3|41000 +18|45; addStateBless = ok; again = no; "
    "getStateBuildInfo .2.exp = 526340",
    "has 15009|1; heldSwearBrotherhood = ok; sendSwearBrotherhoodInvite \"2003,2004\" = ok; in 60; startSwearBrotherhood = -15009|1 ..; again = no",
    "as season; has 74|99; exchangeJade 32 = -74|80 +110|14; has 74|99; again = no",
    "as season; exchangeMap 1 = +2025|1; again = no; getExchangeJadeInfo .2.count = 4",
    "as season; exchangeCenterItem 1, 1 = +2019|1; again = no; getCenterShopInfo .2 = 280",
    "as season; acceptDinnerTask = ok; celebrateDinnerTask = +20..; again = no",
    "as season; gainAct184PersonalReward 4 = +10|50 +16002|1; again = no",
    "buyAct139ShopSells 1, 2, 1, 1 = +11017|5; again = no",
    "buyAct139ShopSells 2, 11, 1, 2 = -10|30; again = -10|45; again = -10|60; again = -10|75; again = -10|90; again = no",
    "in 3600; signChiefStateElection = -10|100; again = no; in 172800; voteToStateElection 1001 = ok; voteToStateElectionByGold 1001 = -10|10; "
    "again = -10|20; getPlayerInfo .2.uvote = 0",
    "as beginner; has 74|159; doThroneFight = -74|80; again = no; getStateIndependentInfo .2.user_throne_fight = 1",
    "as ally; getStateElectionStep = ok; in 280001; is upower 1; doNewInnerStateElectionAtk 2003 = ok; again = ok; again = ok; again = -10|100; "
    "again = -10|200",
    "as season; changeStateReignTitle \"大夏\", 1 = ok; changeStateReignTitle \"北燕\", 1 = -14005|2; changeStateReignTitle \"南梁\", 1 = no; "
    "changeStateReignTitle \"南梁\", 2 = -10|600",
    "as season; appointGoodBoy 2008, 3 = -10|100; fireGoodBoy 2008, 3 = -10|100; again = no; abdicate 2003 = ok; again = no; "
    "getPlayerInfo .2.uchief = 0",
    "as season; doStateBuild = +18|50; again = +18|50; again = -1|130000 -2|130000 -3|100000 +18|50; getStateBuildInfo .10 = 2",
    "acceptDinnerTask = ok; again = no; diggingInCenter {getUserStateDinner .5.task} = +10|20 +20..; acceptDinnerTask = -10|100; "
    "getCenterShopInfo .2 = 550",
    "as season; getWeekScoreReward 2 = +14007|2 +76|40; again = no; getCastleScoreReward 2 = +16004|2 +76|100; again = no",
    "in 1800; gainCqrCastle 1250270 = -15012|1 -18|400..; again = no; in 900; again = no; getAct126Reward 1 = +10|20 +14002|1; again = no",
    "as season; buildNewInnerCastle 1250290, 1 = ok; again = ok; again = ok; again = ok; again = ok; again = -10|50; "
    "buildNewInnerCastle 1250290, 2 = -1|500000; buildNewInnerCastle 1230230, 1 = no",
    "repairCity 1250270 = -2|10000 -4|5000; again = no; doCenterCaptialBuild 1250290, 1 = -1|50000 -2|20000; again = no; "
    "rebuildCity 1230290 = -1001|6 -1002|6 -2|60000 -4|30000; again = no",
    "singsSummons 50 = ok; again = no; in 3600; again = ok; in 3600; again = ok; in 3600; again = ok; in 3600; again = ok; in 3600; again = no; "
    "has 11000|10; again = -11000|10",
    "as season; gainNewInnerExtraBuildingProduce 1250270, 1, 1 = +3|1000000; again = no; in 1201; activateTripod 1250290, 1 = ok; again = no",
    "applyCityCastellan 1270270 = -1001|14 -1002|14 -2|140000 -4|70000; again = no; getAct143Reward 1 = +1|50000 +10|20 +14009|2; again = no",
    "openMissionRes 60008 = -10|20; atkMissionRes 60008 = +2|4200; again = +2|4200; again = +2|4200; again = +2|4200; again = +2|4200; again = no; "
    "openMissionRes 60008 = -10|20; again = -10|20; again = no",
    // armies
    "swapMission 6, \"2000304\", 3 = -13|30 +1|630..; swapMission 6, \"2000304\", 12 = no; getPlayerInfo .2.uexp = 2081020",
    "callMarchBack 1, 5 = ok; callMarchBack 2, 5 = ok; in 60; moveCastle 1, 1 = -11001|1; moveCastle 2, 1, 261, 271 = -11002|1; again = no",
    "as beginner; doAtkCastle 1122072, \"2000038,25\" = -3|350; again = no; in 65 = +18|2..; in 65 = +1|800..; in 65 = ok; "
    "getHeroDetail 25 .2.in_attack = 0",
    "as beginner; doAtkCastle 1128073, \"2000038\" = -3|266; again = no; in 5400 = +3|1920; in 3600 = ok; getHeroDetail 2000038 .2.in_attack = 0",
    "callResBack 2 = ok; again = no; in 30 = +3|188000; in 30 = ok; getHeroDetail 1000201 .2.in_attack = 0",
    "fastMarchTime 1, 1 = -11004|1; fastMarchTime 1, 2 = -11015|1; again = no; in 1 = +18|64..; fastMarchTime 1, 3 = -10|40; "
    "fastMarchTime 1, 4 = -10|150; in 1 = +1|28000..",
    "callMarchBack 1, 1 = -11005|1; again = no; in 2; callMarchBack 2, 4 = -10|120; in 1 = +3|188..; getHeroDetail 2000305 .2.in_attack = 0",
    "callMarchBack 1, 5 = ok; callMarchBack 2, 5 = ok; createAtkUserGroup 1261264, \"2000304\", 3 = -11021|1; callMarchBack 3, 5 = ok; "
    "createAtkUserGroup 1238253, \"2000306\", 3 = -11021|1; callMarchBack 4, 5 = no; in 86400; getMarchBackVipFree .2.used = 0",
    "as season; dispatchSoldier 1250270, 1, 2000306, 0 = -3|5182; again = no; in 1000; getHeroDetail 2000306 .2.h_blood = 2902; "
    "dispatchSoldier 1250270, 1, 2000306, 1 = -3|5182; in 1000; getHeroDetail 2000306 .2.h_blood = 15502",
    "heroHelpDefend 1241262, \"2000306\", 1 = -3|1776; again = no; in 60; backHeroHelp \"2000306\" = ok; in 60; "
    "getHeroDetail 2000306 .2.in_attack = 0; as beginner; gotoMiddleCircle = -11000|1; again = no",
    "setAutoBattleWildOpen 1 = ok; in 900; getAutoBattleWildAward = +1|124800..; again = ok",
    "addHeroSoldier 2000201 = -303|4226; again = no; getHeroDetail 2000201 .2.h_blood = 10565",
    "createAtkUserGroup 1261264, \"2000304\", 3 = -11021|1; createAtkUserGroup 1238253, \"2000306\", 3 = -11021|1; "
    "createAtkUserGroup 1249278, \"2000307\", 3 = -11021|1; createAtkUserGroup 1262240, \"2000208\", 3 = -11021|4; "
    "getMyHeroBattleInfo .2.group_player.1.end_ts = +627",
    "has 11021|-8; createAtkUserGroup 1261264, \"2000304,2000306\", 3 = -13|5; again = no; in 627 = +18|..; in 27 = ok; "
    "getHeroDetail 2000304 .2.in_attack = 0",
    "createAtkGroup 1210250 = ok; again = no; addToGroup 5, \"2000304,2000306\" = ok; again = no; in 300 = +18|..; in 900 = ok; "
    "getHeroDetail 2000304 .2.in_attack = 0",
    "in 1801; createAtkGroup 1250250 = ok; addToGroup 5, \"2000304,2000306\" = ok; in 600 = +18|..; getAct179Info .2.score = 212; "
    "is unrestDeeds/179 score 450; doAct179swap 4, 3 = no; doAct179swap 4, 2 = +16004|2; doAct179swap 4, 1 = no; doAct179swap 1, 1 = +2034|1; "
    "again = no; getAct179Info .2.score = 50",
    "is arena left 2; doPersonalArenaAtk 2028, 29 = +1|20000 +18|100..; again = no; in 300; again = +1|20000 +18|100..; in 300; again = no; "
    "in 86400; again = +1|20000 +18|100..; getPersonalArenaUserInfo .2.challenge = 9",
    "setAutoBattleWildLv 31 = ok; getAutoBattleWild .2.auto_lv = 30; setAutoBattleWildCount 1 = -301|18000; again = no",
    // between two lords
    "as ally; sendFriendInvite 1001 = ok; with 100 friends; as rich; acceptFriendInvite 1009 = no; with 100 friends; as ally; with 99 friends; "
    "as rich; again = no; with 99 friends; again = +40|5; again = no; sendFriendInvite 1009 = no; sendFriendInvite 1010 = no",
    "as beginner; sendFriendInvite 1001 = ok; bindMaster 1001 = no; as rich; acceptFriendInvite 1002 = +40|5; bindMaster 1002 = no; "
    "with 30 apprentices; as beginner; bindMaster 1001 = no; as rich; with 29 apprentices; as beginner; again = ok; again = no",
    "as beginner; as rich; createAtkUserGroup 1126070, \"2000304\", 1 = no; as beginner; is protect_ts 0; as rich; again = ok; again = no; "
    "doAtkCastle 1126070, \"2000306\" = no",
    // activities
    "gainAct1002Reward = +10|200 +100|113 +18001|2; again = no; as beginner; again = no",
    "doAct103 = +4|..; again = +4|..; again = +4|..; again = no; addAct103Count = -10|100 +4|1000; doAct103 = +4|..; again = no",
    "getAct194DailyReward = ..; again = ..; again = ..; again = no",
    "getAct607DailyReward = ..; again = no",
    "is ugold 87; doAct187 = no; is ugold 9999; again = +10|..; again = +10|..; again = +10|..; again = no",
    "is ugold 99; doAct421 1, 1 = ..; again = ..; again = no; is ugold 99; doAct421 1, 2 = no; is ugold 899; doAct421 1, 3 = no; "
    "in 86400; doAct421 1, 1 = ..; getAct421Info .3.piece_weapon = 40",
    "doAct167 = +10|..; again = ..; again = no",
    "doAct197 1 = -10|200 ..; doAct197 10 = -10|1800 ..; doAct197 5 = no",
    "doAct160 10 = ..; getAct160Reward 14 = no; getAct160Reward 13 = +16002|1; again = no; getAct160Reward 14 = no; "
    "in 86400; doAct160 10 = ..; getAct160Reward 13 = +16002|1",
    "doAct160 10 = ..; getAct160Reward 17 = no; getAct160Reward 16 = +11017|10; again = no",
    "is ugold 59; doAct195 1 = no; is ugold 539; doAct195 10 = no; is ugold 0; doAct160 10 = ..; is ugold 49; again = no",
    "buyActItem 1 = -10|540 +18003|1; again = no; getActHero = -18003|7 +200|2000013; has 18003|7; again = no",
    "refreshItems = ok; again = ok; again = -10|10; again = -10|12",
    "buyAct196Item 1 = -10|250 +22001|1; again = no; buyAct196Item 2 = -10|1080 +110|9",
    "gainAct601Reward 7 = +4|30000; gainAct601Reward 8 = no; gainAct601Reward 16 = +16004|2; again = no; in 86400; gainAct601Reward 8 = +10|100",
    "gainAct604Reward 2 = +10|32 +11020|10 +14002|2 +16003|5; again = no",
    "gainAct182Reward 1 = +10|500 +100|122 +11004|3; again = no; gainAct182Reward 5 = no",
    "getAct144Reward 0 = +14009|5 +16002|1; again = no; getAct144Reward 4 = no",
    "getAct138Reward = +402|6; again = no",
    "getAct401Reward 111 = +10|30 +14009|3; again = no; getAct402Reward 211 = +10|60 +14007|1",
    "gainAct150Reward = +14009|3; again = no; in 86400; again = +13001|3",
    "gainAct146Reward = +13001|3; again = no",
    "getAct192DailyReward = +18004|5; again = no; doAct192Swap 1 = -18004|5 +1|50000 +13001|3",
    "gainAct147Reward = no; at 12; again = +11021|1 +13|50 +15006|1; again = no; at 18; again = +11021|1 +13|50 +15006|1",
    "getAct112Reward 26 = +11020|1 +16003|2; again = no; getAct112Reward 27 = no",
    "startAct115Task = -10|1000; again = no; getAct115Reward 1 = +10|500; again = no",
    "as beginner; has 10|3000; openActivity = no; is vip 5; again = -10|3000; is ulevel 60; getAct169Award 1 = +10|1800; again = no",
    "startAct109 2 = -10|500; again = no; gainAct109Reward 2 = +11017|3; again = no; in 86400; again = +13001|5",
    "gainAct188Reward 2 = +10|200; again = no; getAct124Reward 2 = +14009|10 +16002|2; again = no",
    "at 23; gainAct170Reward = ..; again = ..; again = ..; again = no; is treasureHunt treasure 30; again = ..; again = no",
    "getAct606Info .4 = [0,0,1,0,0,0,0,0]",
    "doAct421 2, 2 = no; getAct421Info .3.islightall = 0",
};

struct Bargaining : KeptGame {
  Bargaining() { runAllActivities(true); }
  ~Bargaining() override { runAllActivities(false); }
  void TestBody() override {}
  using Stage::takeErrors;

  using Purse = std::map<std::string, int64_t>;
  Purse purse() const {                                    // as rewards are written: pieces and heroes by their kind
    constexpr int kCounted[] = {SILVER, WOOD, FOOD, IRON, GOLD, STAMINA, PRESTIGE, soldierItem(1), soldierItem(2), soldierItem(3)};
    Purse all;
    for (const int item : kCounted) all[std::to_string(item)] = held(*lord, item);
    for (const std::string& item : lord->world["items"].fields()) all[item] = lord->world["items"][item].whole();
    for (const auto& [item, kind] : {std::pair{EQUIPMENT, "e_id"}, {TREASURE, "e_id"}, {BOOK, "mb_id"}, {JEWEL, "hsid"}})
      for (const Json& piece : pieces(*lord, item)) ++all[itemText(item, piece[kind].whole())];
    for (const Json& hero : Json(lord->world["heroes"])) ++all[itemText(HERO_CARD, hero["h_id"].whole())];
    for (const Json& robes : Json(lord->world["robes"]))
      for (const Json& robe : robes) ++all[itemText(HERO_SKIN, robe["skid"].whole())];
    for (const Json& lady : lord->data("getFemaleHeroInfos")) ++all[itemText(LADY_CARD, lady["fhid"].whole())];
    return all;
  }
  std::string changes() {                                  // since the last time
    Purse before = std::exchange(has, purse()), now = has;
    std::string less, more;
    for (const auto& [item, count] : before) now.try_emplace(item, 0);
    for (const auto& [item, count] : now) {
      const int64_t change = count - before[item];
      const std::string amount = item.find('|') == item.npos ? fmt::format("|{}", std::abs(change)) : "";
      if (change) addField(change < 0 ? less : more, fmt::format("{}{}{}", change < 0 ? '-' : '+', item, amount), ' ');
    }
    return less.empty() || more.empty() ? less + more : less + ' ' + more;
  }

  Json ask(std::string question) {
    for (size_t at = 0, end = 0; (at = question.find('{')) != question.npos && (end = question.find('}', at)) != question.npos;)
      question.replace(at, end + 1 - at, look(question.substr(at + 1, end - at - 1)));
    const size_t space = question.find(' ');
    const std::string command = question.substr(0, space);
    const Json arguments = space == question.npos ? Json::array() : Json::parse("[" + question.substr(space) + "]");
    if (isOver(*lord, command)) return refuse("");
    const Command::Answer* answer = Command::find(command);
    return answer ? (*answer)(*lord, arguments) : lord->world[command];
  }
  std::string look(const std::string& question) {          // "getX 5 .2.1.end"
    constexpr int64_t kYear = 365 * 86400;
    const size_t path = question.find(" .");
    Json seen = ask(question.substr(0, path));
    for (const std::string& part : fields(question.substr(path + 2), '.')) seen = seen[part];
    const int64_t later = seen.whole() - lord->now();
    return seen.kind() == Json::Kind::Whole && std::abs(later) < kYear ? fmt::format("{:+}", later) : seen.write();
  }

  void pass(int64_t seconds) {
    Time::advance(static_cast<double>(seconds));
    game->workOff();
  }
  void stayAway(int64_t seconds) {
    countPlayed(*lord);
    pass(seconds);
    countPlayed(*lord);
  }
  static Json crowd(int64_t size) {
    constexpr int64_t kNobody = 9000;
    Json all = Json::array();
    while (all.size() < size) all.add(kNobody + all.size());
    return all;
  }
  bool prepare(const std::string& act) {
    const std::string word = act.substr(0, act.find(' ')), about = act.substr(act.find(' ') + 1);
    const std::vector<std::string> field = fields(about, ' ');
    if (word == "as") return lord = enter(account = about), true;
    if (word == "has") return give(*lord, about), true;
    if (word == "is") return lord->set(field.size() > 2 ? field[0] : "getPlayerInfo", field.at(field.size() - 2), Json(field.back()).whole()), true;
    if (word == "with") return lord->world.set(field.at(1), crowd(Json(field[0]).whole())), true;
    if (word == "away") return stayAway(Json(about).whole()), true;
    if (word == "in") return pass(Json(about).whole()), true;
    if (word == "at") return pass(nextHour(lord->now(), Json(about).as<int>()) - lord->now()), true;
    return false;
  }
  std::string step(const std::string& wanted) {            // with what has come of it
    const size_t end = wanted.find(" = ");
    const std::string act = wanted.substr(0, end), hoped = end == wanted.npos ? "" : wanted.substr(end + 3);
    const bool isAnswer = act.find(" .") != act.npos && act.find('{') == act.npos;
    if (isAnswer) return fmt::format("{} = {}", act, look(last = act));
    const bool isPrepared = prepare(act), isDone = isPrepared || ask(asked = act == "again" ? asked : act).el(1).whole() == 1;
    std::string came = changes();
    if (isPrepared && hoped.empty()) return act;
    if (!isDone || came.empty()) came = (isDone ? "ok" : "no") + came;
    if (isDone && hoped.ends_with("..") && came.starts_with(hoped.substr(0, hoped.size() - 2))) came = hoped;
    return fmt::format("{} = {}", act, came);
  }
  std::string play(const std::string& row) {
    constexpr double kNow = 1'700'000'000;
    folder.put("own/players.json", "");
    Time::freeze(kNow);
    begin();
    prepare("as rich");
    changes();
    last.clear();
    std::string all;
    for (size_t at = 0, end = 0; at < row.size(); at = end + 2) {
      end = std::min(row.find("; ", at), row.size());
      all += (at ? "; " : "") + step(row.substr(at, end - at));
    }
    return all;
  }
  std::string lost() {                                     // what isn't the same when the game has been closed and opened again
    const std::string seen = last.empty() ? "" : look(last);
    changes();
    game->save();
    begin();
    lord = enter(account);
    std::string all = changes();
    if (!last.empty() && look(last) != seen) all += fmt::format(" {} = {}, not {}", last, look(last), seen);
    return all;
  }

  std::shared_ptr<Player> lord;
  Purse has;
  std::string account, asked, last;                        // last: part of an answer that he has looked at
};

// All rows are played in one game, for to begin another one takes longer than most of them.
class Bargains : public testing::TestWithParam<const char*> {
 protected:
  static void SetUpTestSuite() { game = std::make_unique<Bargaining>(); }
  static void TearDownTestSuite() { game.reset(); }
  static inline std::unique_ptr<Bargaining> game;
};

TEST_P(Bargains, AreKept) {
  const std::string row = GetParam();
  EXPECT_EQ(game->play(row), row);
  EXPECT_EQ(game->lost(), "");
  for (const std::string& error : game->takeErrors()) ADD_FAILURE() << error;
}

// After its first command, which has a capital in it; the next one that begins so is "doTax_2".
std::string commandOf(const std::string& row) {
  for (const std::string& word : fields(row, ' '))
    if (std::ranges::any_of(word, [](char letter) { return letter >= 'A' && letter <= 'Z'; })) return word;
  return "row";
}
std::string nameOf(const testing::TestParamInfo<const char*>& row) {
  const std::string name = commandOf(row.param);
  const auto before = std::count_if(kRows, kRows + row.index, [&](const char* other) { return commandOf(other) == name; });
  return before ? fmt::format("{}_{}", name, before + 1) : name;
}
INSTANTIATE_TEST_SUITE_P(Rows, Bargains, testing::ValuesIn(kRows), nameOf);

}  // namespace
