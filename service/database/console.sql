-- What administrators and staff changed or looked at.

CREATE TABLE IF NOT EXISTS api_admin_log (
  id INT UNSIGNED NOT NULL AUTO_INCREMENT,
  user_id INT UNSIGNED NOT NULL,
  username VARCHAR(100) NOT NULL,
  action VARCHAR(80) NOT NULL,
  detail VARCHAR(255) NOT NULL DEFAULT '',
  data MEDIUMTEXT NULL,
  ip VARCHAR(45) NOT NULL DEFAULT '',
  created_at DATETIME NOT NULL,
  PRIMARY KEY (id),
  KEY idx_al_user (user_id, id),
  KEY idx_al_time (created_at),
  KEY idx_al_detail (detail, id)
) ENGINE=InnoDB;
