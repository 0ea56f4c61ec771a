/** What members have around every page. Visitors do without it. */
export const memberFrame = () => import('./MemberFrame.tsx');
