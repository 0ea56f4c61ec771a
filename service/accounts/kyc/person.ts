import { written_day } from '../../../contract/dates.ts';
import { is_day } from '../../frame/clock.ts';
import { is_record, text_in } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';

/** "1990-08-15" from a text that begins with a date; empty for what is no day of the calendar. */
export function read_date(text: string): string {
  const date = written_day(text);
  return is_day(date) ? date : '';
}

const BIRTH_FIELDS = ['dob', 'date_of_birth', 'dateOfBirth', 'birth_date', 'birthdate'];

const GENDER_WORDS = [
  [/^(m|male)$/i, 'Male'],
  [/^(f|female)$/i, 'Female'],
  [/^(t$|o$|other$|trans)/i, 'Transgender'],
] as const;

/** The account's columns that an Aadhaar record fills. What the record lacks is missing here, so the stored value stays. */
export function person_in(record: Record<string, unknown>): Record<string, string> {
  const text = (path: string) => text_in(record, path).trim();
  const parts = Object.keys(is_record(record.address) ? record.address : {}).map((part) =>
    text(`address.${part}`),
  );
  const gender = text('gender') || text('sex');
  const columns = {
    owner_name: cut(text('name').toUpperCase(), 150),
    // Whose child somebody is does not say where he lives.
    address: parts.some(Boolean) ? cut([text('care'), ...parts].filter(Boolean).join(', '), 2000) : '',
    pin_code: cut(text('address.pincode'), 10),
    dob: BIRTH_FIELDS.map((field) => read_date(text(field))).find(Boolean) ?? '',
    gender: GENDER_WORDS.find(([words]) => words.test(gender))?.[1] ?? '',
  };
  return Object.fromEntries(Object.entries(columns).filter(([, value]) => value));
}
