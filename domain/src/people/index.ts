export * from "./assistant-pieces.ts";
export * from "./work-board.ts";
export * from "./work-drafts.ts";
export * from "./work-tasks.ts";
