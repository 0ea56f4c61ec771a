-- Accounts with their wallets, how they sign in, their identity papers and their questions.

CREATE TABLE IF NOT EXISTS loginusers (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  username VARCHAR(60) NOT NULL,
  password VARCHAR(255) CHARACTER SET ascii COLLATE ascii_bin NOT NULL DEFAULT '',
  t_pin VARCHAR(255) CHARACTER SET ascii COLLATE ascii_bin NOT NULL DEFAULT '',
  login_key VARCHAR(64) CHARACTER SET ascii COLLATE ascii_bin NOT NULL DEFAULT (lower(hex(random_bytes(16)))),
  app_token VARCHAR(64) CHARACTER SET ascii COLLATE ascii_bin NULL,
  usertype VARCHAR(20) NOT NULL,
  status VARCHAR(20) NOT NULL DEFAULT 'pending',
  is_apiuser VARCHAR(5) NOT NULL DEFAULT '0',
  is_otp VARCHAR(5) NOT NULL DEFAULT '0',
  is_master VARCHAR(5) NOT NULL DEFAULT '0',
  web_url VARCHAR(100) NOT NULL DEFAULT '',
  date_time VARCHAR(30) NOT NULL DEFAULT '',
  active_date_time DATETIME NULL,

  createby VARCHAR(60) NOT NULL DEFAULT '',
  refer_id INT UNSIGNED NOT NULL DEFAULT 0,
  plan_name VARCHAR(60) NOT NULL DEFAULT '',
  balance DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  backup_balance DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  p_coupon DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  e_coupon DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  p_nsdl DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  p_uti DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  find_pan DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  e_uti DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  wl_rate DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  nsdl_id_charge DECIMAL(12,2) NOT NULL DEFAULT 0.00,
  bank_details TEXT NULL,

  owner_name VARCHAR(150) NOT NULL DEFAULT '',
  shop_name VARCHAR(150) NOT NULL DEFAULT '',
  mobile_no VARCHAR(15) NULL,
  email_id VARCHAR(254) NULL,
  pan_no VARCHAR(10) NOT NULL DEFAULT '',
  uid_no VARCHAR(12) NOT NULL DEFAULT '',
  dob VARCHAR(20) NULL,
  gender VARCHAR(20) NULL,
  address TEXT NULL,
  state VARCHAR(60) NOT NULL DEFAULT '',
  state_name VARCHAR(100) NOT NULL DEFAULT '',
  district_name VARCHAR(100) NOT NULL DEFAULT '',
  taluka_name VARCHAR(100) NOT NULL DEFAULT '',
  pin_code VARCHAR(10) NOT NULL DEFAULT '',
  kyc_status VARCHAR(20) NOT NULL DEFAULT 'Pending',
  kyc_data MEDIUMTEXT NULL,
  is_kyc VARCHAR(5) NOT NULL DEFAULT '',

  nsdl_active VARCHAR(5) NOT NULL DEFAULT 'NO',
  pancard_active VARCHAR(5) NOT NULL DEFAULT 'NO',
  uti_active VARCHAR(5) NOT NULL DEFAULT 'NO',
  insurance_active VARCHAR(5) NOT NULL DEFAULT 'NO',
  insurance_id VARCHAR(60) NULL,
  ew_active VARCHAR(5) NOT NULL DEFAULT 'NO',
  ew_id VARCHAR(60) NULL,
  psanew_vle_id VARCHAR(60) NULL,
  psanew_vle_id_status VARCHAR(20) NOT NULL DEFAULT '',
  psanew_vle_req_response MEDIUMTEXT NULL,
  new_vle_id VARCHAR(60) NULL,
  new_vle_id_status VARCHAR(20) NOT NULL DEFAULT '',
  vle_id VARCHAR(60) NULL,
  bc_id VARCHAR(60) NULL,
  upi_id VARCHAR(100) NULL,
  ration_active VARCHAR(5) NOT NULL DEFAULT 'NO',
  payment_utr VARCHAR(60) NOT NULL DEFAULT '',
  package_name VARCHAR(60) NOT NULL DEFAULT '',
  api_key VARCHAR(80) CHARACTER SET ascii COLLATE ascii_bin NULL,
  secret VARCHAR(255) CHARACTER SET ascii COLLATE ascii_bin NULL,
  callback VARCHAR(400) NOT NULL DEFAULT '',
  nsdl_callback_url VARCHAR(400) NOT NULL DEFAULT '',
  delete_requested VARCHAR(5) NOT NULL DEFAULT '',
  remark VARCHAR(300) NOT NULL DEFAULT '',

  PRIMARY KEY (id),
  UNIQUE KEY uq_lu_username (username),
  UNIQUE KEY uq_lu_mobile (mobile_no),
  KEY idx_lu_email (email_id),
  KEY idx_lu_token (app_token),
  KEY idx_lu_api_key (api_key),
  KEY idx_lu_parent (createby, web_url),
  KEY idx_lu_site (web_url),
  KEY idx_lu_refer (refer_id),
  KEY idx_lu_status (status),
  KEY idx_lu_kyc (kyc_status),
  KEY idx_lu_psa (psanew_vle_id_status),
  KEY idx_lu_type_status (usertype, status),
  KEY idx_lu_pan (pan_no),
  KEY idx_lu_uid (uid_no),
  KEY idx_lu_insurance (insurance_id)
) ENGINE=InnoDB;

-- Columns that the accounts of an older portal lack. joined_on is the day of the registration text,
-- which alone can be searched by month; a text of another form counts as no day.
ALTER TABLE loginusers
  ADD COLUMN IF NOT EXISTS e_pan_rate DECIMAL(10,2) NOT NULL DEFAULT 0.00,
  ADD COLUMN IF NOT EXISTS joined_on DATE NULL DEFAULT (
    CASE WHEN date_time LIKE '__-___-____ %' THEN STR_TO_DATE(LEFT(date_time, 11), '%d-%b-%Y') END
  ),
  ADD KEY IF NOT EXISTS idx_lu_joined (joined_on);

-- It was unique once. Accounts that share an address exist by now.
SET @ease_key = (
  SELECT 'ALTER TABLE loginusers DROP KEY uq_lu_email, ADD KEY IF NOT EXISTS idx_lu_email (email_id)'
  FROM information_schema.statistics
  WHERE table_schema = DATABASE() AND table_name = 'loginusers' AND index_name = 'uq_lu_email'
);
EXECUTE IMMEDIATE COALESCE(@ease_key, 'DO 0');

CREATE TABLE IF NOT EXISTS api_otp (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  otp_token CHAR(40) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  user_id INT UNSIGNED NOT NULL,
  purpose VARCHAR(16) NOT NULL,
  code_hash VARCHAR(255) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  attempts TINYINT UNSIGNED NOT NULL DEFAULT 0,
  expires_at DATETIME NOT NULL,
  created_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_token (otp_token),
  KEY idx_user (user_id, purpose)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS api_reg_otp (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  token CHAR(40) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  mobile VARCHAR(15) NOT NULL,
  code_hash VARCHAR(100) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  attempts TINYINT UNSIGNED NOT NULL DEFAULT 0,
  expires_at DATETIME NOT NULL,
  created_at DATETIME NOT NULL,
  ip VARCHAR(45) NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  UNIQUE KEY uq_token (token),
  KEY idx_mobile (mobile, created_at),
  KEY idx_expires (expires_at)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS api_trusted_devices (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  token_hash CHAR(64) CHARACTER SET ascii COLLATE ascii_bin NOT NULL,
  label VARCHAR(80) NOT NULL DEFAULT '',
  last_ip VARCHAR(45) NOT NULL DEFAULT '',
  agent VARCHAR(160) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  last_used DATETIME NOT NULL,
  expires_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  UNIQUE KEY uq_hash (token_hash),
  KEY idx_user (user_id)
) ENGINE=InnoDB;

-- The password that the trust was given for, as a digest of its hash: an older portal changes it without a word to us.
ALTER TABLE api_trusted_devices
  ADD COLUMN IF NOT EXISTS made_with CHAR(64) CHARACTER SET ascii COLLATE ascii_bin NOT NULL DEFAULT '';
UPDATE api_trusted_devices d JOIN loginusers u ON u.id = d.user_id SET made_with = SHA2(password, 256)
WHERE made_with = '';

CREATE TABLE IF NOT EXISTS api_login_log (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NULL,
  username VARCHAR(80) NOT NULL DEFAULT '',
  ok TINYINT(1) NOT NULL DEFAULT 0,
  note VARCHAR(40) NOT NULL DEFAULT '',
  ip VARCHAR(45) NOT NULL DEFAULT '',
  agent VARCHAR(160) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  KEY idx_user (user_id, created_at),
  KEY idx_username (username, id),
  KEY idx_ip (ip, created_at)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS kyc_users (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  kyc_response MEDIUMTEXT NULL,
  aadhaar_image MEDIUMTEXT NULL,
  aadhaar_back MEDIUMTEXT NULL,
  selfie_image MEDIUMTEXT NULL,
  pan_image MEDIUMTEXT NULL,
  aadhaar_mobile VARCHAR(255) NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  UNIQUE KEY uq_ku_user (user_id)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS complaint (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  complaint_id VARCHAR(40) NOT NULL,
  date DATE NOT NULL,
  time VARCHAR(30) NOT NULL DEFAULT '',
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(100) NOT NULL,
  complaint_type VARCHAR(100) NOT NULL,
  complaint_msg VARCHAR(1000) NOT NULL,
  tran_id VARCHAR(100) NOT NULL DEFAULT '',
  status TINYINT NOT NULL DEFAULT 0,
  admin_msg TEXT NOT NULL DEFAULT '',
  PRIMARY KEY (id),
  KEY idx_co_user_date (user_id, date),
  KEY idx_co_status (status, id)
) ENGINE=InnoDB;

CREATE TABLE IF NOT EXISTS downloads (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  file_name VARCHAR(255) NOT NULL,
  file_link VARCHAR(1000) NOT NULL,
  sys_type VARCHAR(100) NOT NULL DEFAULT '',
  remark VARCHAR(500) NOT NULL DEFAULT '',
  web_url VARCHAR(255) NOT NULL,
  PRIMARY KEY (id),
  KEY idx_dl_site (web_url, id)
) ENGINE=InnoDB;
