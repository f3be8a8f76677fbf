/*
 * Translates between the DOM of an editable element and plain text with offsets. Reading walks the
 * nodes and adds up text, line breaks and block starts; the way back walks them again to find the
 * node for an offset. Both skip the break marked as the sentinel, so the line it opens adds no
 * character to the value.
 */
import type { TextRange } from './text-editing-selection.ts'

/** Marks the line break that only gives the caret an empty last line to stand on. */
export const SENTINEL = 'data-sentinel'

const isBreak = (node: Node) => node instanceof HTMLBRElement && !node.hasAttribute(SENTINEL)

function textWithin(parent: Node, before = ''): string {
  let text = before
  for (const node of parent.childNodes) {
    if (node instanceof Text) text += node.data
    else if (isBreak(node)) text += '\n'
    else {
      const isBlock = node.nodeName === 'DIV' || node.nodeName === 'P'
      // A block starts a line of its own: `ab<div>cd</div>` reads as "ab\ncd". Nothing is added at
      // the very start or right after a break.
      if (isBlock && text !== '' && !text.endsWith('\n')) text += '\n'
      text = textWithin(node, text)
    }
  }
  return text
}

export function editableText(element: HTMLElement): string {
  const text = textWithin(element)
  // Without our own marker, the browser has added a last break for its caret.
  return text.endsWith('\n') && !element.querySelector(`[${SENTINEL}]`) ? text.slice(0, -1) : text
}

/**
 * Measures the content before the point with the same walk that reads the whole text, so offsets
 * and value agree on what counts as a character.
 */
function textOffsetOf(element: HTMLElement, node: Node, offset: number): number {
  const before = new Range()
  before.setStart(element, 0)
  before.setEnd(node, offset)
  return textWithin(before.cloneContents()).length
}

/**
 * For "ab", a break and "cd", offset 3 leaves 1 after "ab" and 0 after the break, and so lands at
 * the start of "cd". An offset between two text nodes lands at the end of the first.
 */
function domPositionAt(element: HTMLElement, offset: number): [Node, number] {
  const walker = document.createTreeWalker(element)
  let left = offset
  for (let node = walker.nextNode(); node; node = walker.nextNode()) {
    if (node instanceof Text) {
      if (left <= node.length) return [node, left]
      left -= node.length
    } else if (isBreak(node)) {
      const parent = node.parentNode!
      if (left-- === 0) return [parent, [...parent.childNodes].indexOf(node as ChildNode)]
    }
  }
  // An empty text has only its sentinel, so offset 0 comes through to here, as does an offset past
  // the end.
  return [element, element.childNodes.length]
}

export function domRangeOf(element: HTMLElement, { start, end }: TextRange): Range {
  const range = new Range()
  range.setStart(...domPositionAt(element, start))
  range.setEnd(...domPositionAt(element, end))
  return range
}

/** The page's selection, when it lies in the element. */
export function selectedRangeOf(element: HTMLElement): TextRange | undefined {
  const selection = getSelection()
  const range = selection?.rangeCount ? selection.getRangeAt(0) : undefined
  // A selection that reaches out of the element counts as none, not as the part inside.
  if (!range || !element.contains(range.commonAncestorContainer)) return undefined
  return {
    start: textOffsetOf(element, range.startContainer, range.startOffset),
    end: textOffsetOf(element, range.endContainer, range.endOffset),
  }
}

export function selectRange(element: HTMLElement, { start, end }: TextRange): void {
  getSelection()?.setBaseAndExtent(...domPositionAt(element, start), ...domPositionAt(element, end))
}
