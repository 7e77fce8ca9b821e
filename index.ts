// First: schemas look at it when they are made.
import "./src/uncompiled-schemas";
// Next: positions need their task from the start.
import "./src/core";
import "./src/open-database";
import "expo-router/entry";
