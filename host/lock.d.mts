/** Whether there is a program of this number on this machine. */
export function isRunning(program: number): boolean;
/** Whether somebody holds the lock of a file or folder now. */
export function isLocked(path: string): boolean;
/** For work that is done in a moment; the program stands still while it waits its turn. */
export function locked<T>(path: string, work: () => T): T;
/** For work that takes its time. */
export function lockedAsync<T>(path: string, work: () => Promise<T>): Promise<T>;
