// A cursor over the bytes of a map or model file. All numbers are little-endian.

export class HVBinaryReader {
	readonly buffer: ArrayBufferLike;
	readonly view: DataView;
	readonly length: number;
	offset = 0;

	/** A view is read from the start of its whole buffer, not from its own. */
	constructor(source: ArrayBufferLike | ArrayBufferView) {
		const buffer = ArrayBuffer.isView(source) ? source.buffer : source;
		// The host's buffers may come from another realm, so their kind is told by name.
		if (!Object.prototype.toString.call(buffer).endsWith("ArrayBuffer]"))
			throw new Error("[HV_BinaryReader] Invalid buffer type");
		this.buffer = buffer;
		this.view = new DataView(buffer);
		this.length = buffer.byteLength;
	}

	/** Fails unless so many records still fit; asked before memory is set aside for them. */
	expect(count: number, bytesEach: number): void {
		if (this.offset < 0 || count * bytesEach > this.length - this.offset)
			throw new RangeError("[HV_BinaryReader] The file ends too early");
	}

	/** So many records in a buffer of their own, for typed arrays: those can't begin just anywhere in a file. */
	readRecords(count: number, bytesEach: number): ArrayBufferLike {
		this.expect(count, bytesEach);
		const at = this.take(count * bytesEach);
		return this.buffer.slice(at, this.offset);
	}

	private take(bytes: number): number {
		this.expect(1, bytes);
		const at = this.offset;
		this.offset = at + bytes;
		return at;
	}

	readUByte(): number {
		return this.view.getUint8(this.take(1));
	}

	readByte(): number {
		return this.view.getInt8(this.take(1));
	}

	readUShort(): number {
		return this.view.getUint16(this.take(2), true);
	}

	readShort(): number {
		return this.view.getInt16(this.take(2), true);
	}

	readULong(): number {
		return this.view.getUint32(this.take(4), true);
	}

	readLong(): number {
		return this.view.getInt32(this.take(4), true);
	}

	readFloat(): number {
		return this.view.getFloat32(this.take(4), true);
	}

	/** A text field of fixed length, ended by its first zero byte. One byte is one character of the same code. */
	readString(len: number): string {
		const start = this.take(len);
		let text = "";
		for (let at = start; at < start + len; at++) {
			const code = this.view.getUint8(at);
			if (!code) break;
			text += String.fromCharCode(code);
		}
		return text;
	}

	/** Moves the cursor without a check; the next read fails when it lies outside. */
	seek(bytes: number): void {
		this.offset += bytes;
	}
}
