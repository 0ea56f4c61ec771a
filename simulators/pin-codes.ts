/*
 * Looks up the visit's whole path as a PIN code and answers with a list of one record, which holds
 * either the post offices or an error with null in their place.
 */
import { PIN_CODES } from './pin-code-list.ts';
import { type Answer, json, type Visit } from './visit.ts';

/** The public PIN-code directory, which browsers ask from any page. */
export function pin_code_directory({ path, choice }: Visit): Answer {
  // A forced refusal follows the path of an unknown code.
  const place = choice === 'refused' ? undefined : PIN_CODES.get(path);
  const answer = json([
    place
      ? {
          Message: `Number of pincode(s) found:${place.offices.length}`,
          Status: 'Success',
          PostOffice: place.offices.map((Name) => ({
            Name,
            BranchType: 'Sub Post Office',
            DeliveryStatus: 'Delivery',
            District: place.district,
            Block: place.block,
            State: place.state,
            Country: 'India',
            Pincode: path,
          })),
        }
      : { Message: 'No records found', Status: 'Error', PostOffice: null },
  ]);
  // Browsers let a page of another origin read the answer only with this header.
  return { ...answer, headers: { ...answer.headers, 'access-control-allow-origin': '*' } };
}
