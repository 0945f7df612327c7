/*
 * Feeds small hand-written bundles to the two text passes and looks at what they leave. The pruned
 * bundle is run, so the test sees real classes; the decorator pass is compared line by line as
 * text.
 */
import { expect, test } from "vitest";
import { undecorated, withoutUnused } from "./lean";

test("of the engine's classes stays what is called, from wherever, and of ours everything", () => {
	// The constructor names shine, shine names glow, and the text in glow names flicker, so all
	// three stay. Nobody names explode, so burn goes with it, as dim goes with serialize. The
	// members of kinds are indented like methods, but the class has closed before them.
	const bundle = `(() => {
  // node_modules/@babylonjs/core/light.js
  var Light = class {
    constructor() {
      this.shine();
    }
    shine() {
      return this.glow;
    }
    get glow() {
      return "flicker";
    }
    static flicker(light) {
      if (light) {
        return 1;
      }
    }
    serialize() {
      return this.dim();
    }
    dim() {
    }
    async explode() {
      return this.burn();
    }
    burn() {
    }
  }, kinds = {
    lamp() {
    },
    candle() {
    }
  };
  // src/lamp.ts
  var Lamp = class extends Light {
    hang() {
    }
  };
  globalThis.lamps = [Lamp, Light, kinds];
})();`;
	const host: { lamps?: [{ prototype: object }, { prototype: object }, object] } = {};
	// The parameter shadows the real global object, so the bundle's assignment lands in host.
	new Function("globalThis", withoutUnused(bundle))(host);
	const [lamp, light, kinds] = host.lamps!;
	expect(Object.getOwnPropertyNames(light.prototype)).toEqual(["constructor", "shine", "glow"]);
	// flicker is static, so it shows on the class and not on its prototype.
	expect([light, lamp.prototype, kinds]).toEqual([
		expect.objectContaining({ flicker: expect.any(Function) }),
		expect.objectContaining({ hang: expect.any(Function) }),
		{ lamp: expect.any(Function), candle: expect.any(Function) },
	]);
});

test("a field keeps its value, and what isn't for files its decorator", () => {
	const module = `
            let _name_decorators;
            let _name_initializers = [];
            let _name_extraInitializers = [];
            let _size_decorators;
            _name_decorators = [serialize("title")];
            _size_decorators = [expandToProperty("_changed")];
            __esDecorate(null, null, _name_decorators, { kind: "field", access: { get: obj => obj.name } }, _name_initializers, _name_extraInitializers);
            __esDecorate(_a, null, _size_decorators, { kind: "accessor" }, null, _instanceExtraInitializers);
            this.name = __runInitializers(this, _name_initializers, named(1));
            this.size = (__runInitializers(this, _name_extraInitializers), 2);`;
	// Removed lines leave their line breaks, which the split swallows. The call for extra
	// initializers becomes 0, so the comma expression still gives 2.
	expect(undecorated(module).trim().split(/\n\s*/)).toEqual([
		"let _size_decorators;",
		'_size_decorators = [expandToProperty("_changed")];',
		'__esDecorate(_a, null, _size_decorators, { kind: "accessor" }, null, _instanceExtraInitializers);',
		"this.name = (named(1));",
		"this.size = (0, 2);",
	]);
});
