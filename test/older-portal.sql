-- How the tables that an older portal made differ from ours. This runs over them while they are empty, and before
-- the tables that are ours alone are made.

-- It declared hardly any text, date or count NOT NULL, and knew one collation.
BEGIN NOT ATOMIC
  FOR found IN (
    SELECT table_name AS shared, GROUP_CONCAT('MODIFY `', column_name, '` ', column_type, ' NULL' SEPARATOR ', ') AS changes
    FROM information_schema.columns
    WHERE table_schema = DATABASE() AND column_key = '' AND extra = '' AND is_nullable = 'NO'
    GROUP BY table_name
  ) DO
    EXECUTE IMMEDIATE CONCAT('ALTER TABLE ', found.shared, ' ', found.changes);
  END FOR;
END;

-- 0 stands for none, and every account must have an address, if only an empty one.
ALTER TABLE recharges MODIFY api_id INT NOT NULL DEFAULT 0;
ALTER TABLE operator_code
  MODIFY api_id INT NOT NULL DEFAULT 0, MODIFY api_operator_id INT NOT NULL DEFAULT 0,
  MODIFY backup_api_id INT NOT NULL DEFAULT 0, MODIFY backup_api_operator_id INT NOT NULL DEFAULT 0,
  MODIFY is_active TINYINT NOT NULL DEFAULT 1;
ALTER TABLE loginusers MODIFY email_id VARCHAR(100) NOT NULL DEFAULT '', MODIFY app_token VARCHAR(64) NOT NULL DEFAULT '';

-- What providers say is longer than this, and has letters that latin1 lacks.
ALTER TABLE recharges MODIFY remark VARCHAR(100) NULL;
ALTER TABLE paymentreq MODIFY remark VARCHAR(255) CHARACTER SET latin1 NULL;
ALTER TABLE kyc_users MODIFY kyc_response MEDIUMTEXT CHARACTER SET latin1 NULL;
