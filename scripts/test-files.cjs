// Jest calls this before all tests, to make one folder for what they write to disk, and after them, to delete it.
const { mkdtempSync, rmSync } = require("node:fs");
const { tmpdir } = require("node:os");
const { join } = require("node:path");

module.exports = async () => {
  const folder = process.env.TEST_FILES;
  if (folder) return rmSync(folder, { recursive: true, force: true });
  process.env.TEST_FILES = mkdtempSync(join(tmpdir(), "field-app-tests-"));
  process.env.TMPDIR = process.env.TEST_FILES;
};
