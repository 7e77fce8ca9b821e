/*
 * Runs `isSecureAddress` over addresses it must accept, in either letter case and with port, path
 * or query, and over lookalikes it must turn down.
 */
import { isSecureAddress } from "./secure-address";

test.each([
  "https://api.example.com/v1",
  "HTTPS://api.example.com",
  "http://localhost:8080/auth",
  "http://127.0.0.1",
  "http://[::1]:3000?x",
])("%s may carry secrets", (address) => {
  expect(isSecureAddress(address)).toBe(true);
});

// `null` stands for an endpoint that isn't known.
test.each([
  "http://api.example.com",
  "https:///path",
  "https:// api.example.com",
  " https://api.example.com",
  "http://localhost.evil.com",
  "http://127.0.0.1@evil.com",
  "http://localhost:80@evil.com",
  "http://localhost\\@evil.com",
  "http://evil.com/http://localhost",
  "",
  null,
])("%s may not", (address) => {
  expect(isSecureAddress(address)).toBe(false);
});
