PRAGMA foreign_keys=OFF;
BEGIN TRANSACTION;
CREATE TABLE accounts (uid TEXT PRIMARY KEY, nameKey TEXT UNIQUE, document TEXT, state TEXT, notes TEXT);
INSERT INTO accounts VALUES('bo',NULL,'{}','{}','{"guestName":"Part-TimeWiz7"}');
CREATE TABLE signIns (uid TEXT PRIMARY KEY, emailKey TEXT UNIQUE, email TEXT, salt TEXT, passwordKey TEXT);
CREATE TABLE sessions (token TEXT PRIMARY KEY, uid TEXT, lastDay INTEGER) WITHOUT ROWID;
CREATE TABLE nodes (path TEXT PRIMARY KEY, value TEXT) WITHOUT ROWID;
INSERT INTO nodes VALUES('team_lobby_data/owls-team/member_info/bo','{"readyState":2}');
CREATE TABLE groupings (id TEXT PRIMARY KEY, name TEXT UNIQUE, document TEXT) WITHOUT ROWID;
INSERT INTO groupings VALUES('owls-team','ABCDEF','{"invited":{},"members":["alva","bo"],"owner":"alva"}');
CREATE TABLE privateRooms (code TEXT PRIMARY KEY, creator TEXT, settings TEXT, lastUse INTEGER) WITHOUT ROWID;
CREATE TABLE results (room TEXT, start INTEGER, uid TEXT, answer TEXT, PRIMARY KEY (room, start, uid)) WITHOUT ROWID;
CREATE TABLE reports (id INTEGER PRIMARY KEY, time INTEGER, uid TEXT, kind TEXT, content TEXT);
CREATE TABLE friendships (asker TEXT, asked TEXT, state INTEGER, time INTEGER, PRIMARY KEY (asker, asked)) WITHOUT ROWID;
CREATE TABLE alliances (id TEXT PRIMARY KEY, nameKey TEXT UNIQUE, name TEXT, description TEXT) WITHOUT ROWID;
INSERT INTO alliances VALUES('owls','owls','Owls','');
CREATE TABLE members (alliance TEXT, uid TEXT, status INTEGER, since INTEGER, PRIMARY KEY (alliance, uid)) WITHOUT ROWID;
INSERT INTO members VALUES('owls','alva',3,1735689600000);
CREATE TABLE matchChats (channel TEXT, uid TEXT, end INTEGER, PRIMARY KEY (channel, uid)) WITHOUT ROWID;
CREATE TABLE medals (guardian INTEGER, medals INTEGER, nameKey TEXT, name TEXT, uid TEXT,
                     PRIMARY KEY (guardian, medals DESC, nameKey)) WITHOUT ROWID;
CREATE TABLE medalCounts (guardian INTEGER, medals INTEGER, players INTEGER,
                          PRIMARY KEY (guardian, medals)) WITHOUT ROWID;
CREATE TABLE paidPeriods (period INTEGER PRIMARY KEY);
CREATE TABLE openResults (room TEXT, start INTEGER, uid TEXT, report TEXT);
CREATE TABLE facts (name TEXT PRIMARY KEY, value) WITHOUT ROWID;
INSERT INTO facts VALUES('date',0);
INSERT INTO facts VALUES('daysRun',0);
INSERT INTO facts VALUES('id','d5a1c1b0e0f04a7c9c3a6c0d3f1b2e4a');
CREATE TABLE looks (uid TEXT PRIMARY KEY, inSmallLetters TEXT, inCapitals TEXT, asRead TEXT) WITHOUT ROWID;
CREATE TABLE openPrizes (period INTEGER, rank INTEGER, uid TEXT, PRIMARY KEY (period, rank)) WITHOUT ROWID;
CREATE TABLE people (uid TEXT PRIMARY KEY, name TEXT, guestName TEXT, medals INTEGER,
                     timeWonToday INTEGER, timeWonYesterday INTEGER) WITHOUT ROWID;
CREATE INDEX sessionsByUser ON sessions (uid);
CREATE INDEX friendshipsByAsked ON friendships (asked);
CREATE INDEX membersByUser ON members (uid);
CREATE INDEX medalsByUser ON medals (uid, guardian);
CREATE TRIGGER medalsCounted AFTER INSERT ON medals BEGIN
    INSERT INTO medalCounts VALUES (new.guardian, new.medals, 1)
    ON CONFLICT (guardian, medals) DO UPDATE SET players = players + 1;
END;
CREATE TRIGGER medalsLost AFTER DELETE ON medals BEGIN
    UPDATE medalCounts SET players = players - 1 WHERE guardian = old.guardian AND medals = old.medals;
    DELETE FROM medalCounts WHERE guardian = old.guardian AND medals = old.medals AND players = 0;
END;
CREATE VIEW medalsOfAccounts AS
    SELECT 0 AS guardian, document ->> 'totalMedals' AS medals, nameKey, document ->> 'userName' AS name, uid
    FROM accounts WHERE nameKey IS NOT NULL AND medals > 0
    UNION ALL
    SELECT value ->> 'metaID', value ->> 'medals' AS medals, nameKey, document ->> 'userName', uid
    FROM accounts, json_each(document, '$.unlockedCharacters') WHERE nameKey IS NOT NULL AND medals > 0;
CREATE TRIGGER accountRanked AFTER INSERT ON accounts BEGIN
    INSERT INTO medals SELECT * FROM medalsOfAccounts WHERE uid = new.uid;
END;
CREATE TRIGGER accountRankedAnew AFTER UPDATE ON accounts
WHEN old.nameKey IS NOT new.nameKey OR old.document ->> 'userName' IS NOT new.document ->> 'userName'
    OR old.document ->> 'totalMedals' IS NOT new.document ->> 'totalMedals'
    OR old.document ->> 'unlockedCharacters' IS NOT new.document ->> 'unlockedCharacters' BEGIN
    DELETE FROM medals WHERE uid = new.uid;
    INSERT INTO medals SELECT * FROM medalsOfAccounts WHERE uid = new.uid;
END;
CREATE TRIGGER accountRankedNoMore AFTER DELETE ON accounts BEGIN
    DELETE FROM medals WHERE uid = old.uid;
END;
CREATE INDEX accountsByPeriod ON accounts (coalesce(notes ->> 'rankingPeriod', 0));
CREATE INDEX looksInSmallLetters ON looks (inSmallLetters);
CREATE INDEX looksInCapitals ON looks (inCapitals);
CREATE INDEX looksAsRead ON looks (asRead);
CREATE INDEX guestsByName ON accounts (notes ->> 'guestName' COLLATE NOCASE) WHERE nameKey IS NULL;
PRAGMA user_version=10;
COMMIT;
