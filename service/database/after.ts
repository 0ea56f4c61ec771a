// Work that waits until the client has its answer: mails, text messages, callbacks to partners.
// The list lives below the transactions, because a rolled-back one takes its messages with it.

import { AsyncLocalStorage } from 'node:async_hooks';

export type Task = () => unknown;

const waiting = new AsyncLocalStorage<Task[]>();

export const with_tasks = <T>(tasks: Task[], work: () => T): T => waiting.run(tasks, work);

/** Runs the task after the answer has left, in the order of the calls. */
export function after_response(task: Task): void {
  const tasks = waiting.getStore();
  if (!tasks) throw new Error('after_response outside a request');
  tasks.push(task);
}

/** Keeps what the work queues only if the work ends well. Others may queue at the same time. */
export async function tasks_if_done<T>(work: () => Promise<T>): Promise<T> {
  const all = waiting.getStore();
  if (!all) return work();
  const own: Task[] = [];
  const result = await with_tasks(own, work);
  all.push(...own);
  return result;
}
