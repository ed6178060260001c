import { type JsonValue, toCanonicalJson } from './canonical-json';
import type { CommandType } from './command-payloads';

/**
 * Two 32-bit lanes over the UTF-16 code units of a text: the cyrb53 string hash, seeded with the text's
 * length and with both lanes written out in full. The server computes the same digest.
 */
function hashText(text: string): string {
  let first = 0xdeadbeef ^ text.length;
  let second = 0x41c6ce57 ^ text.length;
  for (let index = 0; index < text.length; index += 1) {
    const codeUnit = text.charCodeAt(index);
    first = Math.imul(first ^ codeUnit, 0x9e3779b1);
    second = Math.imul(second ^ codeUnit, 0x5f356495);
  }
  first = Math.imul(first ^ (first >>> 16), 0x85ebca6b) ^ Math.imul(second ^ (second >>> 13), 0xc2b2ae35);
  second = Math.imul(second ^ (second >>> 16), 0x85ebca6b) ^ Math.imul(first ^ (first >>> 13), 0xc2b2ae35);
  return hexadecimalWord(first) + hexadecimalWord(second);
}

function hexadecimalWord(word: number): string {
  return (word >>> 0).toString(16).padStart(8, '0');
}

export function hashCanonicalJson(value: JsonValue): string {
  return hashText(toCanonicalJson(value));
}

/**
 * Identifies what a command does: its type, payload and base time, not its ids or creation time. The payload
 * must be the one that is stored and sent, as its schema gives it.
 */
export function hashCommandPayload(command: {
  readonly type: CommandType;
  readonly payload: JsonValue;
  readonly baseUpdatedAt?: number | null;
}): string {
  const { type, payload, baseUpdatedAt = null } = command;
  return hashCanonicalJson({ type, payload, baseUpdatedAt });
}
