// The ids are those of the registration and PAN forms; the order is by name.

const STATES: ReadonlyArray<readonly [id: string, name: string]> = [
  ['1', 'ANDAMAN AND NICOBAR ISLANDS'],
  ['2', 'ANDHRA PRADESH'],
  ['3', 'ARUNACHAL PRADESH'],
  ['4', 'ASSAM'],
  ['5', 'BIHAR'],
  ['6', 'CHANDIGARH'],
  ['33', 'CHHATTISGARH'],
  ['7', 'DADRA AND NAGAR HAVELI'],
  ['8', 'DAMAN AND DIU'],
  ['9', 'DELHI'],
  ['10', 'GOA'],
  ['11', 'GUJARAT'],
  ['12', 'HARYANA'],
  ['13', 'HIMACHAL PRADESH'],
  ['14', 'JAMMU AND KASHMIR'],
  ['35', 'JHARKHAND'],
  ['15', 'KARNATAKA'],
  ['16', 'KERALA'],
  ['17', 'LAKSHADWEEP'],
  ['18', 'MADHYA PRADESH'],
  ['19', 'MAHARASHTRA'],
  ['20', 'MANIPUR'],
  ['21', 'MEGHALAYA'],
  ['22', 'MIZORAM'],
  ['23', 'NAGALAND'],
  ['24', 'ODISHA'],
  ['99', 'OTHER'],
  ['25', 'PONDICHERRY'],
  ['26', 'PUNJAB'],
  ['27', 'RAJASTHAN'],
  ['28', 'SIKKIM'],
  ['29', 'TAMILNADU'],
  ['36', 'TELANGANA'],
  ['30', 'TRIPURA'],
  ['31', 'UTTAR PRADESH'],
  ['34', 'UTTARAKHAND'],
  ['32', 'WEST BENGAL'],
];

export const all_states = () => STATES.map(([id, name]) => ({ id, name }));

/** The name of a state id, or the empty text. */
export const state_name = (id: string) => STATES.find(([known]) => known === id)?.[1] ?? '';

/** The id of the first state that a name means, or the empty text: directories write "Orissa" or "NCT of Delhi". */
export function state_id_of(name: string): string {
  const key = comparable(name);
  if (key === '') return '';
  const means = (known: string) => key.includes(known) || known.includes(key);
  return STATES.find(([, known]) => means(comparable(known)))?.[0] ?? '';
}

const comparable = (name: string): string =>
  name
    .toLowerCase()
    .replaceAll('&', 'and')
    .replaceAll('orissa', 'odisha')
    .replaceAll('pondicherry', 'puducherry')
    .replace(/[^a-z]/g, '');
