/** The service and the provider look closer. */
export const isMailAddress = (typed: string): boolean => /^\S+@\S+\.\S+$/.test(typed.trim());
