export type EventStreamMessage = { id?: string; event: string; data: string }

export type EventStreamParser = {
  push: (text: string) => void
  lastEventId: () => string | undefined
  /** Drops what a broken connection left unfinished; the last event id stays. */
  discardPartialEvent: () => void
}

const LINE_END = /\r\n|\r|\n/

export function createEventStreamParser(
  onEvent: (message: EventStreamMessage) => void,
  initialEventId?: string,
): EventStreamParser {
  let lastEventId = initialEventId
  let buffer = ''
  let event = ''
  let data: string[] = []
  let announcedId = initialEventId

  function discardPartialEvent(): void {
    buffer = ''
    event = ''
    data = []
    announcedId = lastEventId
  }

  function dispatch(): void {
    // Only a whole event moves the id on: after a break its other lines must come again.
    lastEventId = announcedId
    const message = { id: lastEventId, event: event || 'message', data: data.join('\n') }
    const hasData = data.length > 0
    event = ''
    data = []
    if (hasData) onEvent(message)
  }

  function processLine(line: string): void {
    if (line === '') return dispatch()
    const [, field, value = ''] = /^([^:]*)(?::[ ]?(.*))?$/s.exec(line) ?? []
    if (field === 'data') data.push(value)
    if (field === 'event') event = value
    if (field === 'id' && !value.includes('\0')) announcedId = value
  }

  return {
    push(text) {
      buffer += text
      for (;;) {
        const end = LINE_END.exec(buffer)
        const mayBeHalfAPair = end?.[0] === '\r' && end.index === buffer.length - 1
        if (!end || mayBeHalfAPair) return
        const line = buffer.slice(0, end.index)
        buffer = buffer.slice(end.index + end[0].length)
        processLine(line)
      }
    },
    lastEventId: () => lastEventId,
    discardPartialEvent,
  }
}
