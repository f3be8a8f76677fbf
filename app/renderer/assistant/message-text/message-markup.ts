/**
 * Parses a small Markdown-like notation into blocks of lines or list items, each a tree of inline
 * nodes. The text is split into lines first, so no marker or link reaches across a line break.
 * Each line is then scanned from left to right, and the content of a marker or link goes through
 * the same scan one level deeper. In streaming mode an opening without its closing counts as
 * running to the end of the line; otherwise it stays visible as plain text.
 */
export type InlineNode =
  | { kind: 'text' | 'code'; text: string }
  | { kind: 'strong' | 'emphasis'; children: InlineNode[] }
  | { kind: 'link'; href: string; children: InlineNode[] }

export type MessageBlock =
  | { kind: 'paragraph'; lines: InlineNode[][] }
  | { kind: 'list'; isOrdered: boolean; items: InlineNode[][] }

/**
 * The end is exclusive: it is the index of the first character after the closing marker or
 * bracket.
 */
type Span = { node: InlineNode; end: number }

/**
 * The order matters, since the first match is taken: "**" must be tried before "*", or bold text
 * would open as emphasis.
 */
const MARKERS = [
  { marker: '**', kind: 'strong', closing: /\*\*/g },
  { marker: '__', kind: 'strong', closing: /__/g },
  { marker: '`', kind: 'code', closing: /`/g },
  // The last of an odd run of asterisks; pairs belong to "**".
  { marker: '*', kind: 'emphasis', closing: /(?<!\*)(?:\*\*)*\*(?!\*)/g },
] as const

/** An open marker nests all that follows it, so a run of them would exhaust the stack. */
const MAX_DEPTH = 16
/**
 * The number is captured only to tell an ordered item from a bulleted one; its value is not kept.
 */
const LIST_ITEM = /^\s*(?:[-*•]|(\d+)[.)])\s+(.*)$/s
const HEADING = /^\s*#{1,6}\s+(.*)$/s
const LABEL_END = /[\]\n]/g
const ADDRESS_END = /[)\s]/g
const SAFE_ADDRESS = /^(?:https?:\/\/|mailto:)/i

export function parseMessageText(text: string, isStreaming: boolean): MessageBlock[] {
  const blocks: MessageBlock[] = []
  let current: MessageBlock | null = null
  for (const line of (isStreaming ? withoutUnfinishedMarker(text) : text).split('\n')) {
    if (line.trim() === '') {
      current = null
      continue
    }
    const item = LIST_ITEM.exec(line)
    if (item) {
      const isOrdered = item[1] !== undefined
      // A change between numbers and bullets starts a new list, as does a blank or ordinary line
      // in between.
      if (current?.kind !== 'list' || current.isOrdered !== isOrdered)
        blocks.push((current = { kind: 'list', isOrdered, items: [] }))
      current.items.push(parseInline(item[2]!, isStreaming))
    } else {
      if (current?.kind !== 'paragraph') blocks.push((current = { kind: 'paragraph', lines: [] }))
      current.lines.push(parseLine(line, isStreaming))
    }
  }
  return blocks
}

/**
 * A heading is no block of its own but a bold line in the current paragraph: "## Title" followed
 * by "one" gives one paragraph of two lines.
 */
function parseLine(line: string, isStreaming: boolean): InlineNode[] {
  const heading = HEADING.exec(line)?.[1]
  return heading === undefined
    ? parseInline(line, isStreaming)
    : [{ kind: 'strong', children: parseInline(heading, isStreaming) }]
}

/**
 * This may also cut a complete closing marker, which does no harm: "**wor**" becomes "**wor", and
 * streaming mode still shows it as bold.
 */
function withoutUnfinishedMarker(text: string): string {
  let end = text.length
  while (end > 0 && '*_`'.includes(text[end - 1]!)) end--
  return text.slice(0, end)
}

/** Where a pattern's next match ends. It remembers, so that many openings without a closing cost one search. */
function createEndFinder(text: string) {
  const found = new Map<RegExp, { index: number; end: number }>()
  return (pattern: RegExp, from: number): number => {
    let next = found.get(pattern)
    // A remembered match still holds while it lies at or after the asked position, which requires
    // that positions for a pattern never go backwards. A failed search is stored at Infinity and
    // so is never repeated.
    if (!next || next.index < from) {
      pattern.lastIndex = from
      const match = pattern.exec(text)
      next = match ? { index: match.index, end: pattern.lastIndex } : { index: Infinity, end: -1 }
      found.set(pattern, next)
    }
    return next.end
  }
}

function parseInline(text: string, isStreaming: boolean, depth = 0): InlineNode[] {
  // At the limit the rest is kept as plain text, markers included.
  if (depth >= MAX_DEPTH) return [{ kind: 'text', text }]
  const endOf = createEndFinder(text)

  function linkAt(start: number): Span | null {
    const open = endOf(LABEL_END, start)
    // An empty label ends at start + 2 and is refused, and so is a missing bracket, for which the
    // finder gives -1.
    if (open <= start + 2 || !text.startsWith('](', open - 1)) return null
    const end = endOf(ADDRESS_END, open)
    const href = text[end - 1] === ')' ? text.slice(open + 1, end - 1) : ''
    if (!SAFE_ADDRESS.test(href)) return null
    return {
      node: {
        kind: 'link',
        href,
        children: parseInline(text.slice(start + 1, open - 1), false, depth + 1),
      },
      end,
    }
  }

  function markedAt(start: number): Span | null {
    // An opening must be followed by something other than a blank, so the asterisks of "a ** b" do
    // not open bold text.
    const opened = MARKERS.find(
      ({ marker }) => text.startsWith(marker, start) && text[start + marker.length]?.trim(),
    )
    if (!opened) return null
    const { marker, kind, closing } = opened
    const from = start + marker.length
    const end = endOf(closing, from)
    // False both when no closing was found and when nothing stands between the markers.
    const isClosed = end - marker.length > from
    if (!isClosed && !isStreaming) return null
    const content = text.slice(from, isClosed ? end - marker.length : undefined)
    const node: InlineNode =
      kind === 'code'
        ? { kind, text: content }
        : { kind, children: parseInline(content, !isClosed, depth + 1) }
    return { node, end: isClosed ? end : text.length }
  }

  const nodes: InlineNode[] = []
  let plainFrom = 0
  for (let index = 0; index < text.length; index++) {
    const character = text[index]!
    const span = character === '[' ? linkAt(index) : '*_`'.includes(character) && markedAt(index)
    if (!span) continue
    if (index > plainFrom) nodes.push({ kind: 'text', text: text.slice(plainFrom, index) })
    nodes.push(span.node)
    plainFrom = span.end
    // The loop adds one, so the scan goes on exactly at the end of the span: after "**Bold**" at
    // the start, that is index 8.
    index = span.end - 1
  }
  if (plainFrom < text.length) nodes.push({ kind: 'text', text: text.slice(plainFrom) })
  return nodes
}
