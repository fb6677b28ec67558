import { readFileStart } from '@/platform/localFiles';

/** A catalogue can have tens of megabytes, which a text field would not survive. */
const SHOWN_BYTES = 16 * 1024;

/** The bytes 0x80 to 0xBF; the Russian alphabet follows them. */
const WINDOWS_1251 =
  'ЂЃ‚ѓ„…†‡€‰Љ‹ЊЌЋЏђ‘’“”•–—\ufffd™љ›њќћџ\u00a0ЎўЈ¤Ґ¦§Ё©Є«¬\u00ad®Ї°±Ііґµ¶·ё№є»јЅѕї';

function fromWindows1251(byte: number) {
  if (byte < 0x80) return String.fromCharCode(byte);
  return byte < 0xc0 ? WINDOWS_1251[byte - 0x80] : String.fromCharCode(0x410 + byte - 0xc0);
}

/** 1C often writes windows-1251, which the phone's `TextDecoder` doesn't know. */
export function decodeXml(bytes: Uint8Array) {
  // Streaming holds back a letter that the cut has split.
  const text = new TextDecoder().decode(bytes, { stream: true });
  const isWindows1251 = text.includes('\ufffd') && /^<\?xml[^>]*windows-1251/i.test(text);
  return isWindows1251 ? Array.from(bytes, fromWindows1251).join('') : text;
}

/** As much of the file as the screen shows. */
export async function xmlFileStart(uri: string) {
  const bytes = await readFileStart(uri, SHOWN_BYTES + 1);
  return { text: decodeXml(bytes.subarray(0, SHOWN_BYTES)), isCut: bytes.length > SHOWN_BYTES };
}
