// Small map and model files for tests, written field by field.

/** Numbers are written in the form that their name says; a text fills a field of fixed length. */
type Field = { u8: number } | { u16: number } | { i32: number } | { f32: number } | { text: string; length: number };

export const u8 = (...values: number[]): Field[] => values.map((value) => ({ u8: value }));
export const u16 = (...values: number[]): Field[] => values.map((value) => ({ u16: value }));
export const i32 = (...values: number[]): Field[] => values.map((value) => ({ i32: value }));
export const f32 = (...values: number[]): Field[] => values.map((value) => ({ f32: value }));
export const text = (value: string, length = value.length): Field[] => [{ text: value, length }];
export const blank = (length: number): Field[] => text("", length);

export function fileOf(...fields: Field[][]): ArrayBuffer {
	const bytes: number[] = [];
	const view = new DataView(new ArrayBuffer(4));
	const put = (count: number, write: () => void): void => {
		write();
		for (let at = 0; at < count; at++) bytes.push(view.getUint8(at));
	};
	for (const field of fields.flat()) {
		if ("u8" in field) bytes.push(field.u8 & 255);
		else if ("text" in field) for (let at = 0; at < field.length; at++) bytes.push(field.text.charCodeAt(at) || 0);
		else if ("u16" in field) put(2, () => view.setUint16(0, field.u16, true));
		else if ("i32" in field) put(4, () => view.setInt32(0, field.i32, true));
		else put(4, () => view.setFloat32(0, field.f32, true));
	}
	return Uint8Array.from(bytes).buffer;
}

interface GroundCell {
	/** Stored heights, downwards. */
	heights?: number[];
	up?: number;
	front?: number;
	right?: number;
}

/** A ground of one texture and one tile that covers it. */
export const groundFile = (width: number, height: number, cells: GroundCell[] = []): ArrayBuffer =>
	fileOf(
		text("ZQGN"),
		u8(1, 7),
		i32(width, height),
		f32(10),
		i32(1, 8),
		text("soil.bmp"),
		i32(2, 1, 1, 1),
		blank(8),
		i32(1),
		f32(0, 1, 0, 1, 0, 0, 1, 1),
		u16(0, 0),
		blank(4),
		...Array.from({ length: width * height }, (_, cell) => {
			const { heights = [0, 0, 0, 0], up = 0, front = -1, right = -1 } = cells[cell] ?? {};
			return [...f32(...heights), ...i32(up, front, right)];
		}),
	);

/** A collision file of flat cells of the given types. */
export const collisionFile = (width: number, types: number[]): ArrayBuffer =>
	fileOf(
		text("ZQAT"),
		u8(1, 2),
		i32(width, types.length / width),
		...types.map((type) => [...f32(0, 0, 0, 0), ...i32(type)]),
	);

export interface WorldModel {
	file: string;
	pos?: number[];
	rot?: number[];
	scale?: number[];
}

export const placedModel = ({ file, pos = [0, 0, 0], rot = [0, 0, 0], scale = [5, 5, 5] }: WorldModel): Field[] => [
	...i32(1),
	...text("a model", 40),
	...blank(12),
	...text(file, 80),
	...blank(80),
	...f32(...pos, ...rot, ...scale),
];

/** A world file of version 2.1 with its water at a stored level. */
export const worldFile = (models: WorldModel[], waterLevel = 0): ArrayBuffer =>
	fileOf(
		text("ZQSW"),
		u8(2, 1),
		blank(160),
		f32(waterLevel),
		i32(0),
		f32(1, 2, 50),
		i32(3),
		blank(52),
		i32(models.length),
		...models.map(placedModel),
	);

export interface ModelNodeFields {
	name?: string;
	parent?: string;
	textures?: number[];
	offset?: number[];
	position?: number[];
	angle?: number;
	axis?: number[];
	vertices: number[][];
	/** Three vertices and the node's texture. */
	faces: number[][];
	/** Turns as quaternions. */
	turns?: number[][];
}

/** A model file of any version; texture coordinates are one (0.25, 0.75) for all corners. */
export const modelFile = (minor: number, textures: string[], nodes: ModelNodeFields[]): ArrayBuffer =>
	fileOf(
		text("ZQSM"),
		u8(1, minor),
		blank(8),
		minor >= 4 ? u8(51) : [],
		blank(16),
		i32(textures.length),
		...textures.map((name) => text(name, 40)),
		blank(40),
		i32(nodes.length),
		...nodes.map((node) => [
			...text(node.name ?? "", 40),
			...text(node.parent ?? "", 40),
			...i32((node.textures ?? [0]).length, ...(node.textures ?? [0])),
			...f32(1, 0, 0, 0, 1, 0, 0, 0, 1),
			...f32(...(node.offset ?? [0, 0, 0]), ...(node.position ?? [0, 0, 0])),
			...f32(node.angle ?? 0, ...(node.axis ?? [0, 1, 0]), 1, 1, 1),
			...i32(node.vertices.length),
			...f32(...node.vertices.flat()),
			...i32(1),
			...(minor >= 2 ? blank(4) : []),
			...f32(0.25, 0.75),
			...i32(node.faces.length),
			...node.faces.flatMap(([a, b, c, texture]) => [
				...u16(a!, b!, c!, 0, 0, 0, texture!, 0),
				...i32(0),
				...(minor >= 2 ? i32(0) : []),
			]),
			...(minor >= 5 ? [...i32(1), ...blank(16)] : []),
			...i32((node.turns ?? []).length),
			...(node.turns ?? []).flatMap((turn) => [...i32(7), ...f32(...turn)]),
		]),
	);
