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

export const tasks_so_far = (): number => waiting.getStore()?.length ?? 0;

export function forget_tasks_since(count: number): void {
  const tasks = waiting.getStore();
  if (tasks) tasks.length = Math.min(tasks.length, count);
}
