-- The configuration database is made from these files when the project is built; they run in the order of their names.
-- nice(x) rounds a formula's result to two digits, pick('a,b,c', 2) is b. What is TEMP stays out of the database.

CREATE TEMP TABLE levels AS WITH RECURSIVE up(lv) AS (VALUES (1) UNION ALL SELECT lv + 1 FROM up WHERE lv < 200) SELECT lv FROM up;

-- What the painter writes on the pictures of a family: one character, and the colour behind it. The portraits of a hero or lady are one family,
-- large and small; the others are called as their folders.
CREATE TABLE art(family TEXT, n TEXT, word TEXT, colour TEXT);
CREATE TEMP TABLE ink(kind TEXT PRIMARY KEY, colour TEXT);
INSERT INTO ink VALUES
  ('silver', '#a0752a'), ('wood', '#5b6b33'), ('food', '#b08a2a'), ('iron', '#55626b'), ('gold', '#c9682a'), ('war', '#8c2f22'), ('book', '#3a6ea8'),
  ('jade', '#3a6b45'), ('silk', '#7b4bb0'), ('star', '#2f4a78'), ('time', '#7a5a2a'), ('gift', '#a33b52');

-- Names of what has a number and a type: resources, buildings, lands, states, features. desc2 is the picture, desc3 the name on the plate, desc4 what moves at it.
CREATE TABLE cfg_name(id INTEGER, type TEXT, name TEXT, desc TEXT, desc2 TEXT, desc3 TEXT, desc4 TEXT);
INSERT INTO cfg_name(type, id, name, desc) VALUES
  ('res', 1, '银币', '民居缴纳的税银，修造与招募都要用到。'), ('res', 2, '木材', '木场砍伐的良木，修造城池之本。'), ('res', 3, '粮食', '农田出产的粮食，兵马未动，粮草先行。'), ('res', 4, '铁矿', '铁矿冶炼的精铁，打造兵器所需。'),
  ('building', 1, '民居', '百姓安居之所，按时缴纳银币。'), ('building', 2, '木场', '伐木之地，按时产出木材。'), ('building', 3, '农田', '良田沃土，按时产出粮食。'), ('building', 4, '铁矿', '开山采铁，按时产出铁矿。'),
  ('building', 10, '官府', '一城之主的治所，官府的等级决定其他建筑的上限。'), ('building', 11, '太学院', '天下学子汇聚于此，研究治国用兵之学。'), ('building', 12, '铁匠铺', '打造、重铸武将的装备。'),
  ('building', 13, '仓库', '储存资源，库中之物不会被掠夺。'), ('building', 14, '城墙', '抵御外敌的屏障，可派武将驻守。'), ('building', 15, '集市', '南来北往的商旅，或许能遇见佳人。'),
  ('building', 16, '招贤馆', '寻访天下良将，请他们出山相助。'), ('building', 17, '商城', '奇珍异宝，应有尽有。'), ('building', 18, '洗炼铺', '洗炼装备，激发其中的潜能。'),
  ('building', 19, '内阁', '财赋、御林、天策、兵书、校场，五署各司其职。'), ('building', 20, '观星台', '夜观天象，收取星尘，为武将点亮将星。'), ('building', 21, '步兵营', '招募步兵。步兵坚如磐石，善守阵地。'),
  ('building', 22, '弓兵营', '招募弓兵。弓兵百步穿杨，善攻步兵。'), ('building', 23, '骑兵营', '招募骑兵。骑兵来去如风，善袭弓兵。'), ('building', 26, '聚宝盆', '投入元宝，每日生出新的财宝。'),
  ('building', 27, '民兵营', '农闲时操练乡勇，可选定一种兵种。'), ('building', 28, '工坊', '能工巧匠日夜赶工，制造各色材料。'), ('building', 29, '驿亭', '城中老人在此歇脚，有事不妨问问他们。'),
  ('building', 11001, '医馆', '收治城中伤兵。'), ('building', 11002, '军医营', '收治军中伤兵。'), ('building', 11003, '太医署', '收治各州伤兵。'), ('outside', 1, '主城', '主公的城池。'),
  ('outside', 2, '行营', '出征途中的营寨。'), ('outside', 3, '哨塔', '监视四方来敌。'), ('feature', 1, '第二建造队', '可同时修造两座建筑。'), ('feature', 4, '好友', '结交四方豪杰。'),
  ('feature', 5, '背包', '存放道具与装备。'), ('feature', 6, '武将', '统领麾下武将。'), ('feature', 7, '领地', '占领野外的资源。'), ('feature', 8, '邮件', '往来书信与战报。'),
  ('feature', 9, '世界', '走出城门，逐鹿天下。'), ('feature', 10, '国器', '铸造镇国神兵。'), ('feature', 11, '自动建造', '由工匠自行升级建筑。'), ('feature', 12, '战役', '征讨四方，获取战利品。'),
  ('feature', 13, '自立为王', '集齐玉玺，开创新朝。'), ('state', 0, '群雄', '尚未归属任何国家。'), ('state', 1, '魏', '雄踞中原，兵多将广。'), ('state', 2, '蜀', '天府之国，民殷国富。'),
  ('state', 3, '吴', '虎踞江东，舟船千里。'), ('wild', 101, '平原', '空旷的平原，可以迁城至此。'), ('wild', 201, '流寇', '啸聚山林的流寇，击败后可得战利品。'), ('wild', 211, '黄巾军', '头裹黄巾的叛军。'),
  ('wild', 212, '西凉军', '来自西凉的铁骑。'), ('wild', 213, '董卓军', '董卓麾下的精锐。'), ('wild', 214, '雪人', '寒冬时节出没的雪人。'), ('wild', 215, '叛军', '背叛了盟约的部队。'),
  ('wild', 221, '点兵官', '奉命考校主公的点兵之术。'), ('wild', 231, '南蛮军', '北上侵扰的南蛮部队。'), ('wild', 232, '南蛮精锐', '身披藤甲的南蛮精锐。'), ('wild', 252, '逃亡吕布', '兵败逃亡的猛将，仍不可小觑。'),
  ('wild', 301, '银矿', '可采集银币。'), ('wild', 302, '林地', '可采集木材。'), ('wild', 303, '沃野', '可采集粮食。'), ('wild', 304, '铁山', '可采集铁矿。'), ('wild', 305, '金矿', '可采集元宝。'),
  ('wild', 311, '银币遗迹', '前朝府库的遗迹。'), ('wild', 312, '木材遗迹', '前朝船坞的遗迹。'), ('wild', 314, '铁矿遗迹', '前朝武库的遗迹。'), ('wild', 410, '无主之地', '可派兵占领。'),
  ('wild', 501, '商队', '迷路的商队。'), ('wild', 503, '粮队', '掉队的粮车。'), ('wild', 511, '矿洞', '隐秘的矿洞。'), ('wild', 512, '散兵', '走散的士兵。'), ('wild', 513, '废墟', '可拆取建材的废墟。'),
  ('wild', 601, '伏兵', '小心埋伏！'), ('wild', 1001, '城池', '各郡的城池。'), ('wild', 1101, '名城', '天下闻名的大城。'), ('wild', 1201, '洛阳', '天下的中心。'),
  ('wild', 1301, '壁垒', '国家的都城。'), ('wild', 5101, '名城', '天下闻名的大城。'), ('wild', 5201, '皇城', '天子所居。'), ('wild', 10001, '主城', '其他主公的城池。');
INSERT INTO cfg_name(type, id, name, desc) SELECT 'wild', 252 + lv, pick('刀疤客,青衣客,铁面将军,白发老将,飞镖手,独臂刀王,银枪小将,草原射手,水寨头领,黑甲将军,游侠,断箭翁,双锤将,夜行客,无名将军', lv),
  '隐姓埋名的神秘武将。' FROM levels WHERE lv <= 15;
UPDATE cfg_name SET desc2 = 'city/' || id || '.png', desc3 = 'city/name_' || id || '.png', desc4 = '' WHERE type = 'building';
UPDATE cfg_name SET desc4 = 'building_' || id WHERE type = 'building' AND id IN (10, 12, 14, 15, 16, 17, 18, 19, 20, 21, 22, 23, 26, 27, 28);
UPDATE cfg_name SET desc2 = 'ui_hp/icon/feature_' || id || '.png' WHERE type = 'feature';

-- Where a purchase starts from and what it is for, as the account of expenses names it.
CREATE TABLE cfg_ui_type(id INTEGER, desc TEXT);
INSERT INTO cfg_ui_type VALUES
  (1, '主公信息'), (2, '聊天'), (3, '建筑'), (4, '城池信息'), (5, '资源栏'), (6, '官职'), (7, '召集'), (8, '国家城池'), (9, '武将'), (10, '财赋署武将'), (11, '御林卫武将'), (12, '武将召回'),
  (13, '战役'), (14, '名将'), (15, '工坊'), (16, '出征'), (17, '活动'), (18, '图纸副本'), (19, '国家建设'), (20, '国器'), (21, '世界'), (22, '城内');
CREATE TABLE cfg_way_type(id INTEGER, desc TEXT);
INSERT INTO cfg_way_type VALUES
  (0, '加速建造'), (1, '加速募兵'), (2, '加速资源田'), (3, '加速拆除'), (4, '加速资源田拆除'), (5, '加速研究'), (6, '加速打造'), (7, '世界喊话'), (8, '雇佣人才'), (9, '求见佳人'), (10, '发起召集'),
  (11, '官职晋升'), (12, '寻访'), (13, '密访'), (14, '至尊洗炼'), (15, '召回武将'), (16, '武将洗髓'), (17, '秘法洗炼'), (18, '扩建'), (19, '招降名将'), (20, '购买礼包'), (21, '购买队列'),
  (22, '招揽工匠'), (23, '补充兵力'), (24, '商城购买'), (25, '攻打流寇'), (26, '攻打资源地'), (27, '建筑升级'), (28, '国家升级'), (29, '科技研究'), (30, '装备打造'), (31, '赠礼'), (32, '延长募兵时间'),
  (33, '开始募兵'), (34, '开始制造'), (35, '等待制造'), (36, '国器升级'), (37, '战役招将'), (39, '更改守将名号'), (40, '更改城名'), (41, '更改名号'), (42, '补充资源'), (43, '购买迁城令'), (44, '城池保护'),
  (45, '购买建造队'), (46, '购买特权道具'), (47, '开启图纸副本'), (49, '购买特权礼包'), (100, '其他');
