// What the mail service asks for and allows. The server charges and enforces; the client shows it and checks beforehand.

export const MAIL_RULES = {
	/** Zeny for each row of the bag that goes with a letter. */
	attachmentFee: 2500,
	/** In the server's units of weight. */
	attachmentWeight: 2000,
	/** Letters a day. */
	dailyLimit: 100,
	/** Between two letters. */
	sendDelayMs: 1000,
	/** Of the money that is sent. */
	zenyFeePercent: 2,
} as const;

/** What the system writes by number. */
export const MAIL_MESSAGES: Readonly<Record<string, string>> = {
	2949: "Item has been delivered",
	2950: "Thank you for purchasing",
};

export function mailFee(zeny: number, attachments: number): { zeny: number; fee: number; total: number } {
	const fee = Math.floor((zeny * MAIL_RULES.zenyFeePercent) / 100) + attachments * MAIL_RULES.attachmentFee;
	return { zeny, fee, total: zeny + fee };
}
