-- Items. use: 0 can't be used, 1 used in numbers, 4 opens a screen. price: gold in the shop, 0 not for sale. sell: silver for one, 0 not to be sold.
-- kind: 0 a number of the player, 1 goods, 2 materials, 3 chests, 4 keepsakes for ladies, 9 pieces of ladies (made with them).
CREATE TEMP TABLE goods(id INTEGER, word TEXT, name TEXT, qua INTEGER, ink TEXT, kind INTEGER, use INTEGER, price INTEGER, sell INTEGER, desc TEXT);
INSERT INTO goods VALUES
  -- What a player has in numbers, and the kinds whose count is an id.
  (1, '币', '银币', 1, 'silver', 0, 0, 0, 0, '通行天下的银币，修造与招募都要用到。'),
  (2, '木', '木材', 1, 'wood', 0, 0, 0, 0, '修造城池所需的木材。'),
  (3, '粮', '粮食', 1, 'food', 0, 0, 0, 0, '兵马出征所需的粮食。'),
  (4, '铁', '铁矿', 1, 'iron', 0, 0, 0, 0, '打造兵器所需的铁矿。'),
  (5, '工', '工匠', 1, 'time', 0, 0, 0, 0, '工坊中劳作的工匠。'),
  (10, '金', '元宝', 4, 'gold', 0, 0, 0, 0, '稀有的货币，可购买奇珍异宝。'),
  (11, '历', '主公经验', 2, 'book', 0, 0, 0, 0, '积累经验，提升主公等级。'),
  (12, '练', '武将经验', 2, 'war', 0, 0, 0, 0, '武将征战所得的经验。'),
  (13, '力', '体力', 2, 'food', 0, 0, 0, 0, '出征与战役都会消耗体力。'),
  (14, '贵', '贵族经验', 4, 'gold', 0, 0, 0, 0, '积累经验，提升贵族等级。'),
  (15, '功', '国家功勋', 3, 'war', 0, 0, 0, 0, '为国效力所得的功勋。'),
  (16, '俸', '俸禄', 3, 'silver', 0, 0, 0, 0, '朝廷按官职发放的俸禄。'),
  (18, '望', '威望', 3, 'silk', 0, 0, 0, 0, '名声远播，方可加官进爵。'),
  (19, '洗', '洗炼次数', 3, 'jade', 0, 0, 0, 0, '可免费洗炼装备的次数。'),
  (21, '胜', '连胜印记', 3, 'war', 0, 0, 0, 0, '连战连捷的印记。'),
  (23, '营', '自动建造', 4, 'time', 0, 0, 0, 0, '工匠自行升级建筑。'),
  (25, '牒', '特许文牒', 4, 'book', 0, 0, 0, 0, '凭此文牒可享特权。'),
  (31, '步', '步兵急募令', 4, 'time', 0, 0, 0, 0, '步兵营可连续募兵。'),
  (32, '弓', '弓兵急募令', 4, 'jade', 0, 0, 0, 0, '弓兵营可连续募兵。'),
  (33, '骑', '骑兵急募令', 4, 'war', 0, 0, 0, 0, '骑兵营可连续募兵。'),
  (34, '研', '博士令', 4, 'book', 0, 0, 0, 0, '太学院升级时仍可研究。'),
  (35, '坊', '巧匠令', 4, 'wood', 0, 0, 0, 0, '工坊升级时仍可制造。'),
  (36, '返', '回炉令', 4, 'iron', 0, 0, 0, 0, '分解装备时有机会返还图谱。'),
  (37, '曹', '军曹官', 4, 'war', 0, 0, 0, 0, '行军耗时降低50%。'),
  (38, '募', '募兵官', 4, 'war', 0, 0, 0, 0, '募兵速度提升50%。'),
  (39, '守', '自动驻防', 4, 'iron', 0, 0, 0, 0, '武将空闲时自动驻守城墙。'),
  (40, '谊', '友情点', 2, 'gift', 0, 0, 0, 0, '与好友往来积累的情谊，可在友情商店兑换。'),
  (44, '攻', '攻击旗', 3, 'war', 0, 0, 0, 0, '全体武将攻击提升10%，持续8小时。'),
  (45, '防', '防御旗', 3, 'iron', 0, 0, 0, 0, '全体武将防御提升10%，持续8小时。'),
  (46, '砖', '城砖', 2, 'time', 0, 0, 0, 0, '立即修复一段城墙。'),
  (47, '令', '急行旗', 3, 'jade', 0, 0, 0, 0, '行军速度提升20%，持续8小时。'),
  (48, '鼓', '战鼓', 3, 'war', 0, 0, 0, 0, '战役经验提升20%，持续8小时。'),
  (56, '沙', '制造沙漏', 3, 'time', 0, 0, 0, 0, '制造中的队列立刻完成。'),
  (57, '漏', '建造沙漏', 3, 'time', 0, 0, 0, 0, '建造中的队列立刻完成。'),
  (62, '掠', '每日战利品', 3, 'gift', 0, 0, 0, 0, '每日首次得胜的额外战利品。'),
  (63, '勤', '勤政点', 2, 'book', 0, 0, 0, 0, '处理政务所得，每日更新。'),
  (68, '裳', '锦绣', 5, 'silk', 1, 0, 0, 0, '裁制战袍的上等锦绣，可兑换武将皮肤。'),
  (70, '旗', '军旗', 3, 'war', 1, 0, 0, 0, '捐献军旗可助名城升级。'),
  (74, '玺', '玉玺碎片', 5, 'jade', 1, 4, 0, 0, '传国玉玺的碎片，集齐可助国家自立。'),
  (76, '赛', '赛季积分', 4, 'star', 0, 0, 0, 0, '赛季征战所得的积分。'),
  (78, '紫', '紫图兑换券', 6, 'silk', 1, 0, 0, 0, '赛季结束后可兑换紫色图纸。'),
  (100, '甲', '装备', 1, 'iron', 0, 0, 0, 0, '武将的装备。'),
  (110, '宝', '宝物', 4, 'jade', 0, 0, 0, 0, '武将的宝物。'),
  (111, '券', '寻访折扣券', 3, 'gift', 1, 0, 0, 0, '寻访良将时可抵用部分元宝。'),
  (112, '券', '密访折扣券', 4, 'gift', 1, 0, 0, 0, '密访良将时可抵用部分元宝。'),
  (200, '将', '武将', 4, 'war', 0, 0, 0, 0, '愿意效力的武将。'),
  (250, '妃', '佳人', 4, 'gift', 0, 0, 0, 0, '愿意相伴的佳人。'),
  (290, '邀', '赴宴请柬', 3, 'gift', 0, 0, 0, 0, '赴宴时出示的请柬。'),
  (301, '步', '步兵', 1, 'time', 0, 0, 0, 0, '坚守阵地的步兵。'),
  (302, '弓', '弓兵', 1, 'jade', 0, 0, 0, 0, '百步穿杨的弓兵。'),
  (303, '骑', '骑兵', 1, 'war', 0, 0, 0, 0, '来去如风的骑兵。'),
  (400, '像', '主公头像', 4, 'silk', 0, 0, 0, 0, '可更换的主公头像。'),
  (401, '泡', '聊天气泡', 3, 'book', 0, 0, 0, 0, '可更换的聊天气泡。'),
  (402, '袍', '武将皮肤', 5, 'silk', 0, 0, 0, 0, '武将的新战袍。'),
  (500, '策', '锦囊效果', 3, 'book', 0, 0, 0, 0, '锦囊带来的增益。'),
  (700, '书', '兵书', 3, 'book', 0, 0, 0, 0, '武将研读的兵书。'),
  (800, '城', '主城皮肤', 5, 'silk', 0, 0, 0, 0, '改换主城的样貌。'),
  (801, '旌', '赛季军旗', 5, 'war', 0, 0, 0, 0, '赛季荣耀的军旗。'),
  (802, '衔', '赛季头衔', 5, 'gold', 0, 0, 0, 0, '赛季荣耀的头衔。'),
  (901, '星', '将星', 4, 'star', 0, 0, 0, 0, '镶嵌于武将命格的将星。'),
  (902, '尘', '星尘', 3, 'star', 1, 0, 0, 0, '观星时消耗的星尘。'),
  -- Books, moves, heroes.
  (7001, '简', '竹简', 2, 'wood', 1, 0, 2, 20, '强化兵书所需的竹简。'),
  (7002, '笺', '蔡侯金笺', 4, 'gold', 1, 0, 20, 0, '兵书商店通用的金笺。'),
  (7003, '墨', '松烟墨', 3, 'book', 1, 0, 10, 100, '重铸兵书所需的好墨。'),
  (11000, '迁', '新手迁城令', 2, 'jade', 1, 1, 0, 0, '主公初临天下时，可迁往任一空地。'),
  (11001, '迁', '随机迁城令', 3, 'book', 1, 1, 50, 0, '将主城随机迁往本州的空地。'),
  (11002, '迁', '定点迁城令', 4, 'gold', 1, 1, 200, 0, '将主城迁往指定的空地。'),
  (11003, '曹', '军曹印', 3, 'war', 1, 1, 80, 0, '军曹官随军一日，行军更快。'),
  (11004, '召', '召回令', 3, 'jade', 1, 1, 30, 0, '立即召回出征的武将。'),
  (11005, '疾', '疾行令', 3, 'war', 1, 1, 40, 0, '出征武将的剩余路程减半。'),
  (11006, '盾', '八时免战牌', 3, 'iron', 1, 1, 80, 0, '城池8小时内免受攻击。'),
  (11007, '盾', '一日免战牌', 4, 'iron', 1, 1, 200, 0, '城池24小时内免受攻击。'),
  (11008, '探', '千里镜', 3, 'book', 1, 0, 20, 0, '侦查敌城时可看得更清楚。'),
  (11017, '将', '将令', 4, 'war', 1, 0, 0, 0, '武将突破所需的将令。'),
  (11018, '访', '求贤帖', 3, 'gift', 1, 4, 60, 0, '可寻访一次良将。'),
  (11019, '聘', '千金帖', 5, 'gold', 1, 4, 300, 0, '可密访一次名将。'),
  (11020, '髓', '洗髓丹', 4, 'jade', 1, 4, 30, 0, '洗去凡胎，提升武将资质。'),
  (11021, '战', '城战令', 3, 'war', 1, 0, 20, 0, '参加城战时可代替体力。'),
  (11022, '匠', '建造队征召令·一日', 3, 'time', 1, 1, 200, 0, '征召第二建造队1天。'),
  (11025, '匠', '建造队征召令·七日', 4, 'time', 1, 1, 980, 0, '征召第二建造队7天。'),
  (11026, '秘', '皇城密函', 5, 'silk', 1, 0, 0, 0, '通往皇城的密函。'),
  (14001, '角', '号角', 3, 'war', 1, 4, 20, 0, '向天下主公喊话一次。'),
  (14002, '酒', '杜康酒', 2, 'food', 1, 1, 50, 0, '饮后恢复50点体力。'),
  (14003, '茶', '清心茶', 1, 'jade', 1, 1, 20, 0, '饮后恢复20点体力。'),
  (14005, '名', '改名帖', 4, 'book', 1, 4, 300, 0, '可更改主公或城池的名号。'),
  (14006, '锁', '玄铁锁', 3, 'iron', 1, 0, 0, 0, '为珍贵的物品上锁。'),
  (14007, '练', '兵法残卷', 2, 'book', 1, 4, 20, 50, '使用后武将获得1万经验。'),
  (14008, '练', '兵法全卷', 3, 'book', 1, 4, 90, 500, '使用后武将获得5万经验。'),
  (14009, '练', '兵法真解', 4, 'book', 1, 4, 350, 0, '使用后武将获得20万经验。'),
  (15009, '兰', '金兰谱', 4, 'gift', 1, 4, 0, 0, '与知己义结金兰。'),
  (18001, '灯', '花灯', 3, 'gift', 1, 0, 0, 0, '佳节花灯，可在活动中兑换。'),
  (18002, '药', '火药桶', 4, 'war', 1, 0, 0, 0, '对付重甲部队的火药。'),
  (18003, '信', '故人书信', 5, 'book', 1, 0, 0, 0, '集齐七封，可请故人出山。'),
  -- Materials of the forge, the academy and the towns.
  (6001, '丝', '蚕丝', 1, 'silk', 2, 0, 2, 10, '织造战袍的蚕丝。'),
  (6002, '革', '牛革', 1, 'time', 2, 0, 2, 10, '缝制皮甲的牛革。'),
  (6003, '炭', '乌炭', 1, 'iron', 2, 0, 2, 10, '炼铁用的乌炭。'),
  (6004, '铜', '赤铜', 2, 'gold', 2, 0, 6, 60, '铸造将印的赤铜。'),
  (6005, '玉', '和田玉', 3, 'jade', 2, 0, 20, 200, '雕琢兵符的美玉。'),
  (6006, '钢', '百炼钢', 3, 'iron', 2, 0, 20, 200, '千锤百炼的精钢。'),
  (6007, '麟', '玄龟甲', 4, 'jade', 2, 0, 60, 0, '坚不可摧的龟甲。'),
  (6008, '角', '犀角', 4, 'time', 2, 0, 60, 0, '制作良弓的犀角。'),
  (6009, '陨', '天外陨铁', 5, 'star', 2, 0, 150, 0, '从天而降的奇铁，红色装备必不可少。'),
  (6010, '凤', '凤羽', 6, 'war', 2, 0, 400, 0, '传说中凤凰的羽毛。'),
  (6011, '焰', '地心火', 5, 'war', 2, 0, 150, 0, '重铸装备所需的火种。'),
  (6012, '露', '无根水', 4, 'book', 2, 0, 60, 0, '淬炼宝物所需的灵水。');
-- The four materials that the workshop makes, in four grades; pieces of the six state weapons; building plans; gift packs of the shop.
INSERT INTO goods SELECT 1000 + (k.lv - 1) * 100 + g.lv, pick('石,砖,瓦,漆', k.lv), pick('青,金,赤,紫', g.lv) || pick('石料,城砖,琉瓦,漆料', k.lv), g.lv + 2,
  pick('iron,time,jade,war', k.lv), 2, 0, 0, 100 * g.lv, '工坊制造的' || pick('绿色,金色,红色,紫色', g.lv) || '材料，用于扩建名城。' FROM levels k, levels g WHERE k.lv <= 4 AND g.lv <= 4;
INSERT INTO goods SELECT 2018 + lv, pick('剑,戟,弓,鼎,鼓,舆', lv), pick('赤霄剑,方天戟,落日弓,镇国鼎,惊雷鼓,山河舆', lv) || '图谱', 4, 'silk', 2, 0, 0, 0, '集齐图谱方可铸造国器。' FROM levels
  WHERE lv <= 6;
INSERT INTO goods SELECT k.lv * 10000 + p.lv, pick('居,林,田,矿', k.lv), pick('民居,木场,农田,铁矿', k.lv) || '图纸' || (p.lv + 8), 2 + p.lv / 3, 'book', 2, 0, 0, 0,
  '用于开垦第' || (p.lv + 8) || '块' || pick('民居,木场,农田,铁矿', k.lv) || '。' FROM levels k, levels p WHERE k.lv <= 4 AND p.lv <= 8;
INSERT INTO goods SELECT 13000 + lv, '漏', pick('一刻,一时,八时', lv) || '沙漏', 1 + lv, 'time', 1, 1, pick('10,36,240', lv) + 0, 0,
  '缩短建造、募兵或研究的时间' || pick('15分钟,1小时,8小时', lv) || '。' FROM levels WHERE lv <= 3;
INSERT INTO goods SELECT 12000 + (r.lv - 1) * 10 + s.lv, pick('币,木,粮,铁', r.lv), pick('小袋,大袋,满仓,如山', s.lv) || pick('银币,木材,粮食,铁矿', r.lv),
  s.lv, pick('silver,wood,food,iron', r.lv), 3, 1,
  pick('10,45,200,900', s.lv) + 0, 0, '打开后获得' || pick('1万,5万,25万,120万', s.lv) || pick('银币,木材,粮食,铁矿', r.lv) || '。' FROM levels r, levels s
    WHERE r.lv <= 4 AND s.lv <= 4;
INSERT INTO goods SELECT 17200 + lv, pick('币,木,粮,铁', lv), '贵族' || pick('银币,木材,粮食,铁矿', lv) || '车', 4, pick('silver,wood,food,iron', lv), 3, 1, 0, 0,
  '按官府等级获得大量' || pick('银币,木材,粮食,铁矿', lv) || '，在特权商城出售。' FROM levels WHERE lv <= 4;
INSERT INTO goods SELECT 16000 + lv, '匣', pick('木,铁,铜,银,金,玉', lv) || '匣', lv, 'gift', 3, 1, pick('0,20,60,150,400,0', lv) + 0, 0,
  '打开后随机获得' || pick('白,蓝,绿,金,红,紫', lv) || '色及以下的物品。' FROM levels WHERE lv <= 6;
INSERT INTO goods SELECT 5000 + lv, '贵', pick('三日,七日,半月,一月,一季,一年', lv) || '贵族卡', 2 + lv / 2, 'gold', 1, 1, pick('30,60,120,200,0,0', lv) + 0, 0,
  '激活贵族特权' || pick('3天,7天,15天,30天,90天,365天', lv) || '。' FROM levels WHERE lv <= 6;
INSERT INTO goods SELECT 22000 + lv, '符', pick('青龙,白虎,朱雀,玄武,麒麟,凤凰', lv) || '符', 5, pick('jade,iron,war,book,gold,gift', lv), 1, 0, 0, 0, '赛季中出土的神兽之符，可兑换宝物。'
  FROM levels WHERE lv <= 6;
-- Keepsakes: ladies love the zither, chess or painting.
INSERT INTO goods SELECT 4000 + (h.lv - 1) * 10 + q.lv, pick('琴,棋,画', h.lv), pick('竹笛,玉箫,瑶琴,焦尾琴,陶棋,木棋,玉棋,星罗棋,团扇,画屏,绢画,山河图', (h.lv - 1) * 4 + q.lv),
  q.lv + 1, 'gift', 4, 0, pick('5,20,80,300', q.lv) + 0, 0,
  '赠予喜爱' || pick('音律,对弈,书画', h.lv) || '的佳人，可增进情谊。' FROM levels h, levels q WHERE h.lv <= 3 AND q.lv <= 4;

CREATE TABLE cfg_item AS SELECT id AS itemid, name, qua, kind AS item_type, desc, '' AS desc2, '' AS desc3, use AS usage, sell > 0 AS issell, sell AS sellcoin,
  999 AS stack, kind > 0 AS show_in_bag FROM goods;
-- What limits it, or sets it apart from its kind.
UPDATE cfg_item SET desc2 = (SELECT column2 FROM (VALUES (11000, '限新手保护期内使用'), (11001, '落点随机'), (11002, '主公10级可用'),
    (11006, '保护城池8小时'), (11007, '保护城池24小时'), (13001, '缩短15分钟'), (13002, '缩短1小时'), (13003, '缩短8小时'), (14009, '主公60级可用'), (16006, '主公60级可用')) WHERE column1 = itemid)
  WHERE itemid IN (11000, 11001, 11002, 11006, 11007, 13001, 13002, 13003, 14009, 16006);
INSERT INTO art SELECT 'item', id, word, colour FROM goods JOIN ink ON ink.kind = goods.ink;

-- Used at once when gained, or only from a level on.
CREATE TABLE cfg_item_use AS SELECT id AS itemid, 0 AS vip_limit, CASE WHEN id IN (14009, 16006) THEN 60 WHEN id = 11002 THEN 10 ELSE 0 END AS lv_limit
  FROM goods WHERE use = 1 OR id IN (14009, 16006);

-- The shop sells single pieces and packs; a pack of ten is a tenth cheaper.
CREATE TABLE cfg_shop AS SELECT id AS itemid, c.column1 AS count, CAST(price * c.column2 AS INTEGER) AS price, 1 AS min_user_lv,
  CASE WHEN qua >= 4 THEN 20 ELSE 1 END AS need_user_lv FROM goods, (VALUES (1, 1.0), (10, 9.0)) c WHERE price > 0;

-- Exchanged for the state's jade and for the map papers of a season.
CREATE TABLE cfg_state_jade_shop(id INTEGER, itemid INTEGER, count INTEGER, level INTEGER, need_num INTEGER, "limit" INTEGER, limit2 INTEGER);
INSERT INTO cfg_state_jade_shop VALUES
  (1, 11020, 5, 1, 2, 10, -1), (2, 11017, 10, 1, 3, 10, -1), (3, 16005, 1, 3, 10, 3, -1), (4, 6009, 2, 5, 12, 5, 20), (5, 801, 1, 5, 60, 1, 1),
  (6, 802, 1, 8, 90, 1, 1);
CREATE TABLE cfg_state_map_shop(id INTEGER, itemid INTEGER, count INTEGER);
INSERT INTO cfg_state_map_shop SELECT lv, 2018 + lv, 3 FROM levels WHERE lv <= 6;
