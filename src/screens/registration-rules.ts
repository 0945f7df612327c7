// What the gateway asks of a new account, checked before anything is sent.

export interface Registration {
	username: string;
	password: string;
	email: string;
}

export const emptyForm = (): Registration => ({ username: "", password: "", email: "" });

const RULES: [holds: (form: Registration) => boolean, complaint: string][] = [
	[({ username }) => username.length >= 4 && username.length <= 23, "Username mestilah antara 4 hingga 23 aksara."],
	[({ username }) => /^[A-Za-z0-9_]+$/.test(username), "Username hanya boleh huruf, nombor & _"],
	[
		({ password }) => password.length >= 6 && [/[A-Z]/, /[a-z]/, /[0-9]/].every((kind) => kind.test(password)),
		"Password mesti ada huruf besar, kecil & nombor (min 6 aksara)!",
	],
	[
		({ email }) => /^[A-Za-z0-9_.-]+@[A-Za-z0-9_.-]+\.[A-Za-z0-9_]+$/.test(email),
		"Format emel tidak sah. Sila masukkan emel sebenar.",
	],
];

/** What the player must change first, or nothing when the form may be sent. */
export const registrationComplaint = (form: Registration): string | undefined =>
	RULES.find(([holds]) => !holds(form))?.[1];
