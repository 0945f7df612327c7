// Unpacks pictures on a thread of their own. A page that does it itself holds still while the pixels are put in order.

const PROGRAM = `onmessage = async ({ data, ports: [port] }) => {
	const picture = await createImageBitmap(data, { premultiplyAlpha: "none" }).catch(() => null);
	port.postMessage(picture, picture ? [picture] : []);
}`;

let worker: Worker | undefined;

export async function unpackPicture(file: Blob): Promise<ImageBitmap> {
	worker ??= new Worker(URL.createObjectURL(new Blob([PROGRAM])));
	const { port1, port2 } = new MessageChannel();
	const answer = new Promise<ImageBitmap | null>((done) => {
		port1.onmessage = ({ data }) => done(data);
	});
	worker.postMessage(file, [port2]);
	const picture = await answer;
	port1.close();
	if (!picture) throw new Error("It is no picture.");
	return picture;
}
