/*
 * Holds the order list's filters, turns them into the fields of a request and builds the controls
 * that set them. A search by text or by user lifts the limits on days, both in the request and in
 * what the day control shows, because both ask searchedDays.
 */
import { ALWAYS } from '../../kit/dates.ts';
import { useLoad } from '../../kit/useLoad.ts';
import { type Control, daysOf } from '../../office/controls.ts';
import { callAdmin } from '../../shell/callAdmin.ts';

/**
 * An empty string means that the filter is not set. Filter takes its keys from here, so a new key
 * also needs its line in orderRequest to reach the server.
 */
export const NO_FILTER = {
  from: '',
  to: '',
  status: '',
  api: '',
  operator: '',
  dispute: '',
  user: '',
  q: '',
};
type Filter = Readonly<typeof NO_FILTER>;

/** Whoever looks for something looks through all days. */
const searchedDays = ({ q, user }: Filter) => (q || user ? { from: ALWAYS, to: '' } : undefined);

/**
 * The order of the spreads matters: the dispute view's from_date comes after the days and replaces
 * theirs, so old disputes are found too.
 */
export const orderRequest = (filter: Filter, disputes: boolean) => ({
  ...daysOf(searchedDays(filter) ?? filter),
  ...(disputes && { from_date: ALWAYS }),
  status: filter.status,
  api_id: filter.api,
  operator: filter.operator,
  dispute: disputes ? 'open' : filter.dispute,
  username: filter.user,
  search_input: filter.q,
});

type Choices = {
  apis: { api_id: number; api_name: string }[];
  operators: { value: string; label: string }[];
};

const STATES = [
  { value: 'success', label: 'Success' },
  { value: 'pending', label: 'Pending' },
  { value: 'failed', label: 'Failed' },
];

const USER: Control<'user'> = { kind: 'text', key: 'user', label: 'One user (username)', drop: /[\s@]/ };

export function useOrderFilters(
  filter: Filter,
  admin: boolean,
  disputes: boolean,
): (Control<keyof Filter> | false)[] {
  // The dispute view offers neither providers nor operators, so it asks for no choices.
  const { data } = useLoad(
    async () => (disputes ? null : callAdmin<Choices>('recharge_filters', { _quiet: true })),
    [],
    disputes ? undefined : 'recharge_filters',
  );
  if (disputes) return [USER];
  // Until the choices arrive the list is empty. The ids become strings, as the filter holds
  // strings.
  const apis = (data?.apis ?? []).map(({ api_id, api_name }) => ({ value: String(api_id), label: api_name }));
  return [
    { kind: 'days', label: 'Orders of these days', shown: searchedDays(filter), also: { q: '', user: '' } },
    { kind: 'select', key: 'status', label: 'Status', any: 'All status', options: STATES },
    admin && { kind: 'select', key: 'api', label: 'Provider', any: 'All APIs', options: apis },
    {
      kind: 'select',
      key: 'operator',
      label: 'Operator',
      any: 'All operators',
      options: data?.operators ?? [],
    },
    { kind: 'toggle', key: 'dispute', label: 'Disputes only' },
    USER,
  ];
}
