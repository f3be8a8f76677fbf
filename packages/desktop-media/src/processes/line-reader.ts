import { StringDecoder } from 'node:string_decoder'

export type LineReader = {
  add(bytes: Buffer): void
  /** Gives the last line when no line end follows it. */
  end(): void
}

const LINE_END = /\r\n|\r|\n/

/** Cuts UTF-8 bytes into lines that end at LF, CR LF or a lone CR. */
export const createLineReader = (onLine: (line: string) => void): LineReader => {
  const decoder = new StringDecoder('utf8')
  let rest = ''
  let endedWithCarriageReturn = false

  const add = (text: string): void => {
    if (text === '') return
    // A CR LF that was cut between two reads is still one line end.
    const unread = endedWithCarriageReturn && text.startsWith('\n') ? text.slice(1) : text
    endedWithCarriageReturn = text.endsWith('\r')
    const lines = unread.split(LINE_END)
    const last = lines.pop() ?? ''
    for (const line of lines) {
      onLine(rest + line)
      rest = ''
    }
    rest += last
  }

  return {
    add: (bytes) => add(decoder.write(bytes)),
    end() {
      add(decoder.end())
      if (rest !== '') onLine(rest)
      rest = ''
    },
  }
}
