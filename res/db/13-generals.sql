-- How a hero looks on the battlefield: what general.svg draws of the words of his portrait. For those that it doesn't know it has usual pieces.
CREATE TEMP TABLE worn(piece TEXT, said TEXT, words TEXT);
INSERT INTO worn SELECT column1, value, column1 || ':' || value FROM json_each(column2), (VALUES
  ('hat', '["knot","band","helmet","horned","lion","wolf","fur","turban","loose","tail","crest","winged","scholar","official","lunjin","king","flow","towel",
            "bun","bald","straw","prince","pheasant","boy","loops","braid","twin","peony","phoenix",
            "hawk","spire","tower","plum","regent"]'),
  ('beard', '["stubble","thin","moustache","goatee","three","full","long"]'), ('brow', '["fierce","calm"]'), ('mouth', '["smile","shout","lips"]'));
INSERT INTO worn VALUES
  ('hat', 'lady1', 'hat:peony'), ('hat', 'lady2', 'hat:loops'), ('hat', 'lady3', 'hat:phoenix'), ('hat', 'lady4', 'hat:peony'), ('hat', 'veil', 'hat:peony'),
  ('hat', 'bob', 'hat:braid'), ('hat', 'cloth', 'hat:cloth'), ('hat', 'ribbon', 'hat:band'), ('brow', 'sword', 'brow:fierce'), ('brow', 'bushy', 'brow:fierce'), ('brow', 'high', 'brow:calm'), ('brow', 'raised', 'brow:calm'),
  ('brow', 'fine', 'brow:calm'), ('brow', 'willow', 'brow:calm'), ('brow', 'worried', 'brow:calm'), ('eye', 'closed', 'eyes:closed'), ('eye', 'laugh', 'eyes:closed'),
  ('mouth', 'smirk', 'mouth:smile'), ('mouth', 'grin', 'mouth:smile'), ('mouth', 'rose', 'mouth:lips'), ('mouth', 'sly', 'mouth:lips'),
  ('mouth', 'grass', 'mouth:smile'), ('mouth', 'snarl', 'mouth:shout'),
  ('head', 'lady', 'eyes:lady'), ('eye', 'lady', 'eyes:lady'), ('eye', 'lash', 'eyes:lady'),
  ('dress', 'armour', 'dress:armour sleeve:steel'), ('dress', 'mirror', 'dress:mirror sleeve:steel'), ('dress', 'plate', 'dress:plate sleeve:gold'),
  ('dress', 'wing', 'dress:armour sleeve:gold'),
  ('dress', 'iron', 'dress:mirror sleeve:steel'), ('dress', 'coat', 'dress:robe sleeve:steel'), ('dress', 'bare', 'dress:leather'), ('dress', 'robe', 'dress:robe sleeve:wide'), ('dress', 'monk', 'dress:robe sleeve:wide'), ('dress', 'linen', 'dress:linen'),
  ('dress', 'apron', 'dress:linen'), ('dress', 'straw', 'dress:straw'), ('dress', 'leather', 'dress:leather'), ('dress', 'cape', 'dress:leather neck:cape'),
  ('dress', 'scarf', 'dress:leather neck:scarf'), ('dress', 'lady', 'dress:lady sleeve:wide'), ('dress', 'gown', 'dress:lady sleeve:wide'),
  ('dress', 'heroine', 'dress:lady'),
  ('front', 'fan', 'weapon:fan'), ('front', 'scroll', 'weapon:scroll'), ('front', 'book', 'weapon:scroll'), ('front', 'abacus', 'weapon:scroll'),
  ('front', 'flute', 'weapon:flute'), ('front', 'zither', 'weapon:zither'), ('front', 'pipa', 'weapon:zither'),
  ('arms', 'spear', 'weapon:spear'), ('arms', 'flags', 'weapon:spear'), ('arms', 'halberd', 'weapon:halberd'), ('arms', 'glaive', 'weapon:glaive'),
  ('arms', 'axe', 'weapon:axe'), ('arms', 'sword', 'weapon:sword'), ('arms', 'swords', 'weapon:sword'), ('arms', 'hammers', 'weapon:hammers'),
  ('arms', 'bow', 'weapon:bow'), ('arms', 'arrows', 'weapon:bow'), ('arms', 'banner', 'weapon:banner');

-- A row for each army that he may lead, -2 the right one, with its colours. What he bears in his hands counts more than what lies before him, so it
-- stands behind that. His horse has always the same coat, white with white cloth. * stands for those whom nobody knows.
CREATE TABLE general AS
  WITH army(army, side, bright, lit) AS (VALUES ('', '#2c68b0', '#7cc2f2', 0), ('-2', '#bb3426', '#fb7a45', 1)), who(n, troop) AS (SELECT "index", h_military FROM cfg_hero UNION SELECT "index", h_military FROM cfg_monst
      UNION SELECT s."index", h_military FROM cfg_hero_skin s JOIN cfg_hero ON h_id = hid
      UNION VALUES ('madai', 3), ('*', 1), ('*', 2), ('*', 3)),
    said AS (SELECT n, key AS piece, value FROM face, json_each('{"' || replace(replace(words, ':', '":"'), ' ', '","') || '"}')),
    drawn AS (SELECT n, piece, worn.words FROM said JOIN worn USING(piece) WHERE worn.said = value
      UNION ALL SELECT n, piece, piece || ':' || value FROM said WHERE piece IN ('skin', 'hair', 'shine', 'cloth', 'trim', 'plume', 'steel', 'fur'))
  SELECT n, pick('foot,archers,riders', troop) AS troop, army.*, CASE WHEN words LIKE '%cloth:#efe3c4%' THEN 0 ELSE 1 + n * 7 % 4 END AS coat, coalesce(words, '') AS words
  FROM army JOIN who LEFT JOIN (SELECT n, group_concat(words, ' ') AS words FROM (SELECT * FROM drawn ORDER BY n, piece DESC) GROUP BY n) USING(n);
