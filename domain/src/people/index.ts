export * from "./assistant-pieces.ts";
