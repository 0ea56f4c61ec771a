import { Link } from 'react-router';
import { buttonLook } from '../kit/Button.tsx';
import type { Row } from '../kit/records.ts';

/** The way from a movement to the sale behind it, whose receipt is the customer's. */
export const saleLink = ({ sale_page }: Row) =>
  sale_page && (
    <Link to={sale_page} className={`whitespace-nowrap ${buttonLook({ kind: 'plain', size: 'small' })}`}>
      View order
    </Link>
  );
