-- Texts, the gateways that carry them, the log of every attempt, and the members' inbox.

CREATE TABLE IF NOT EXISTS sms_templates (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  template_name VARCHAR(40) NOT NULL,
  status VARCHAR(20) NOT NULL DEFAULT 'ACTIVE',
  sms_format TEXT NOT NULL,
  send_to VARCHAR(60) NOT NULL DEFAULT 'TEXT',
  dlt_template_id VARCHAR(60) NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  KEY idx_st_name (template_name, status)
) ENGINE=InnoDB;

-- What each text says at first. A start only adds those that are missing: one that was registered in other words is
-- changed in the table itself.

-- Without its template neither the text message nor the mail copy goes out.
INSERT INTO sms_templates (template_name, status, send_to, sms_format)
SELECT 'OTP', 'ACTIVE', 'TEXT,WHATSAPP',
  '@OTP is your one-time code for Kavro. It works for a few minutes only. Never share it with anyone.'
WHERE NOT EXISTS (SELECT 1 FROM sms_templates WHERE template_name = 'OTP');

INSERT INTO sms_templates (template_name, status, send_to, sms_format)
SELECT 'REGISTER', 'ACTIVE', 'TEXT',
  'Welcome to Kavro, @NAME. Your user ID is @USER_ID, your password @PASSWORD and your transaction PIN @PIN. Please change the password and the PIN after you sign in, unless you work in our office.'
WHERE NOT EXISTS (SELECT 1 FROM sms_templates WHERE template_name = 'REGISTER');

INSERT INTO sms_templates (template_name, status, send_to, sms_format)
SELECT 'USERID_PASSWORD', 'ACTIVE', 'TEXT',
  'Dear @NAME, the password of your Kavro account @USER_ID was reset. Your new password is @PASSWORD. Please change it after you sign in.'
WHERE NOT EXISTS (SELECT 1 FROM sms_templates WHERE template_name = 'USERID_PASSWORD');

INSERT INTO sms_templates (template_name, status, send_to, sms_format)
SELECT 'USERID_PIN', 'ACTIVE', 'TEXT',
  'Dear @NAME, the transaction PIN of your Kavro account @USER_ID was reset. Your new PIN is @PIN. Please change it after you sign in.'
WHERE NOT EXISTS (SELECT 1 FROM sms_templates WHERE template_name = 'USERID_PIN');

INSERT INTO sms_templates (template_name, status, send_to, sms_format)
SELECT 'CONTACT_CHANGED', 'ACTIVE', 'TEXT',
  'Dear @NAME, the mobile number or e-mail address of your Kavro account @USER_ID was changed by @BY. If you did not ask for it, please call us at once.'
WHERE NOT EXISTS (SELECT 1 FROM sms_templates WHERE template_name = 'CONTACT_CHANGED');

INSERT INTO sms_templates (template_name, status, send_to, sms_format)
SELECT 'AMT_DEBIT', 'ACTIVE', 'TEXT',
  'Dear @NAME, Rs.@AMOUNT was transferred from your Kavro wallet on @DATETIME. Reference @REFERANCE. Balance Rs.@BALANCE.'
WHERE NOT EXISTS (SELECT 1 FROM sms_templates WHERE template_name = 'AMT_DEBIT');

INSERT INTO sms_templates (template_name, status, send_to, sms_format)
SELECT 'ADDMONEY_CREDIT', 'ACTIVE', 'TEXT',
  'Dear @NAME, Rs.@AMOUNT was added to your Kavro wallet on @DATETIME. Order @ORDER_ID, bank reference @RRN. Balance Rs.@BALANCE.'
WHERE NOT EXISTS (SELECT 1 FROM sms_templates WHERE template_name = 'ADDMONEY_CREDIT');

INSERT INTO sms_templates (template_name, status, send_to, sms_format)
SELECT 'TRANSACTION_UPDATA', 'ACTIVE', 'TEXT',
  'Dear @NAME, your @OPERATOR recharge of Rs.@AMOUNT for @NUMBER: @STATUS. Kavro'
WHERE NOT EXISTS (SELECT 1 FROM sms_templates WHERE template_name = 'TRANSACTION_UPDATA');

CREATE TABLE IF NOT EXISTS sms_apis (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  api_type VARCHAR(30) NOT NULL DEFAULT 'TEXT',
  method VARCHAR(10) NOT NULL DEFAULT 'GET',
  status VARCHAR(20) NOT NULL DEFAULT 'INACTIVE',
  url TEXT NOT NULL DEFAULT '',
  query_string TEXT NOT NULL DEFAULT '',
  api_headers TEXT NOT NULL DEFAULT '',
  type VARCHAR(10) NOT NULL DEFAULT 'JSON',
  status_key VARCHAR(100) NOT NULL DEFAULT '',
  success_value VARCHAR(255) NOT NULL DEFAULT '',
  PRIMARY KEY (id)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS api_msg_log (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  created_at DATETIME NOT NULL,
  channel VARCHAR(8) NOT NULL,
  template VARCHAR(40) NOT NULL DEFAULT '',
  target VARCHAR(120) NOT NULL DEFAULT '',
  provider VARCHAR(60) NOT NULL DEFAULT '',
  http_code SMALLINT NOT NULL DEFAULT 0,
  reply VARCHAR(500) NOT NULL DEFAULT '',
  ok TINYINT(1) NOT NULL DEFAULT 0,
  request VARCHAR(900) NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  KEY idx_created (created_at)
) ENGINE=InnoDB;

-- Logs begun before the request was kept.
ALTER TABLE api_msg_log ADD COLUMN IF NOT EXISTS request VARCHAR(900) NOT NULL DEFAULT '';

CREATE TABLE IF NOT EXISTS app_notif (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  notice_id INT UNSIGNED NULL,
  kind VARCHAR(12) NOT NULL DEFAULT 'info',
  title VARCHAR(90) NOT NULL,
  body VARCHAR(600) NOT NULL,
  link VARCHAR(300) NOT NULL DEFAULT '',
  image VARCHAR(300) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  expires_at DATETIME NULL,
  read_at DATETIME NULL,
  deleted_at DATETIME NULL,
  PRIMARY KEY (id),
  KEY idx_user_sources (user_id, deleted_at, id, notice_id, expires_at),
  KEY idx_unread (user_id, deleted_at, read_at, expires_at),
  KEY idx_notice_reads (notice_id, read_at, deleted_at),
  KEY idx_removed (deleted_at),
  KEY idx_created (created_at)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS app_notices (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  title VARCHAR(90) NOT NULL,
  body VARCHAR(600) NOT NULL,
  kind VARCHAR(12) NOT NULL DEFAULT 'info',
  link VARCHAR(300) NOT NULL DEFAULT '',
  image VARCHAR(300) NOT NULL DEFAULT '',
  audience VARCHAR(12) NOT NULL DEFAULT 'all',
  audience_val TEXT NOT NULL DEFAULT '',
  channels VARCHAR(40) NOT NULL DEFAULT 'inapp',
  status VARCHAR(12) NOT NULL DEFAULT 'sent',
  send_at DATETIME NOT NULL,
  expires_at DATETIME NULL,
  recipients INT UNSIGNED NOT NULL DEFAULT 0,
  push_recipients INT UNSIGNED NOT NULL DEFAULT 0,
  push_note VARCHAR(200) NOT NULL DEFAULT '',
  mails INT UNSIGNED NOT NULL DEFAULT 0,
  created_by VARCHAR(60) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  sending_since DATETIME NULL,
  sent_at DATETIME NULL,
  PRIMARY KEY (id),
  KEY idx_due (status, send_at)
) ENGINE=InnoDB;

-- Tables made when the column held 700 bytes, which is some 70 user names.
ALTER TABLE app_notices MODIFY audience_val TEXT NOT NULL DEFAULT '',
  ADD COLUMN IF NOT EXISTS sending_since DATETIME NULL;

-- The push account stands in the first row.
CREATE TABLE IF NOT EXISTS notification_api (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  appid VARCHAR(100) NOT NULL DEFAULT '',
  apikey VARCHAR(500) NOT NULL DEFAULT '',
  PRIMARY KEY (id)
) ENGINE=InnoDB;

INSERT INTO notification_api (appid, apikey)
SELECT '', '' WHERE NOT EXISTS (SELECT 1 FROM notification_api);
