import { readFile, writeFile } from 'node:fs/promises'
import { homedir, hostname } from 'node:os'
import { join } from 'node:path'

/** The one way of letting programs in that every display server and every program knows. */
export const COOKIE_PROTOCOL = 'MIT-MAGIC-COOKIE-1'

const ANY_ADDRESS = 0xffff
const THIS_COMPUTER = 0x100

type Entry = { family: number; address: string; display: string; protocol: string; cookie: Buffer }

const readEntries = (file: Buffer): Entry[] => {
  const entries: Entry[] = []
  let position = 0
  const readNumber = (): number => {
    position += 2
    return file.readUInt16BE(position - 2)
  }
  const readBytes = (): Buffer => {
    const length = readNumber()
    position += length
    return file.subarray(position - length, position)
  }
  while (position < file.length) {
    const family = readNumber()
    const [address, display, protocol] = [readBytes(), readBytes(), readBytes()].map(String)
    entries.push({ family, address, display, protocol, cookie: readBytes() } as Entry)
  }
  return entries
}

/** What opens this display of the computer's own; nothing where it lets everybody in. */
export const readCookie = async (display: string): Promise<Buffer> => {
  const path = process.env.XAUTHORITY || join(homedir(), '.Xauthority')
  const file = await readFile(path).catch(() => Buffer.alloc(0))
  const isForDisplay = (entry: Entry): boolean =>
    entry.protocol === COOKIE_PROTOCOL &&
    ['', display].includes(entry.display) &&
    (entry.family === ANY_ADDRESS ||
      (entry.family === THIS_COMPUTER && entry.address === hostname()))
  try {
    return readEntries(file).find(isForDisplay)?.cookie ?? Buffer.alloc(0)
  } catch {
    // The file was cut short.
    return Buffer.alloc(0)
  }
}

/** Both a display server and its programs read the cookie from this file. */
export const writeCookie = async (path: string, cookie: Buffer): Promise<void> => {
  const counted = (bytes: Buffer): Buffer[] => {
    const length = Buffer.alloc(2)
    length.writeUInt16BE(bytes.length)
    return [length, bytes]
  }
  const [anyAddress, anyDisplay] = [Buffer.alloc(0), Buffer.alloc(0)]
  const texts = [anyAddress, anyDisplay, Buffer.from(COOKIE_PROTOCOL), cookie]
  const family = Buffer.from([0xff, 0xff])
  await writeFile(path, Buffer.concat([family, ...texts.flatMap(counted)]), { mode: 0o600 })
}
