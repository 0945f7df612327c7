// Every sign under one roof.

export * from "./bodies";
export * from "./marks";
export * from "./powers";
export * from "./sign";
export * from "./things";
export * from "./tools";
