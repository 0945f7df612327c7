// The door to all commands: node commands/run.cjs NAME. It keeps to what old versions of Node can read, so that they say
// what is wrong instead of failing on the first new word.

var version = process.versions.node;
var [major, minor] = version.split(".").map(Number);
if (major < 20 || (major === 20 && minor < 12)) {
	console.error(`Duskmere needs Node 20.12 or newer; this is Node ${version}. Get it from https://nodejs.org.`);
	process.exit(1);
}
process.on("uncaughtException", (error) => {
	console.error(/ENOSPC|EDQUOT/.test(error.code) ? "The disk is full. Make room, and start again." : error);
	process.exit(1);
});
import(`./${process.argv.splice(2, 1)[0]}.mjs`);
