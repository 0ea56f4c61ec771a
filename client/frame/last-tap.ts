/** Whether the browser still opens a new tab for the last tap. It forgets one after a few seconds, and says nothing. */
export const tapStillCounts = () => navigator.userActivation?.isActive ?? false;
