// "How many?", answered in words: digits and nothing else count, and only what there is.

export function amountIn(answer: string, most: number, least = 1): number | undefined {
	const amount = /^\d+$/.test(answer) ? Number(answer) : Number.NaN;
	return amount >= least && amount <= most ? amount : undefined;
}

export const rangeWords = (most: number, least = 1): string => `Masukkan nombor ${least} hingga ${most}.`;
