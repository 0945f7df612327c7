/** Makes programs ready; they are named by their sources, from the root on. */
export function readyPrograms(...sources: string[]): Promise<void>;
export function readyProgram(source: string): string;
export function isReadyProgram(file: string): boolean;
