// First: schemas look at it when they are made.
import "./src/uncompiled-schemas";
// Next: Android may start the app in the background only to hand over positions, which then need their task.
import "./src/tracking";
import "./src/open-database";
import "expo-router/entry";
