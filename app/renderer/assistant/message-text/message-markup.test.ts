/*
 * Checks the message parser by flattening its tree into one short line of text, which is then
 * compared with the expected outline. The cases cover finished text, text that is still streaming,
 * and very long runs of openings.
 */
import { expect, test } from 'vitest'

import { type InlineNode, parseMessageText } from './message-markup.ts'

/**
 * Writes a node as its kind, or its address for a link, with the content in angle brackets: bold
 * "Bold" becomes "strong<Bold>".
 */
const inline = (nodes: InlineNode[]): string =>
  nodes
    .map((node) =>
      node.kind === 'text'
        ? node.text
        : `${node.kind === 'link' ? node.href : node.kind}<${'text' in node ? node.text : inline(node.children)}>`,
    )
    .join('')

/**
 * Lines and items are joined by a slash and blocks by a bar, so "strong<Title>/one | two" means
 * two paragraphs, the first with two lines.
 */
const outlineOf = (text: string, isStreaming = false) =>
  parseMessageText(text, isStreaming)
    .map((block) =>
      block.kind === 'list'
        ? `${block.isOrdered ? 'ol' : 'ul'}: ${block.items.map(inline).join('/')}`
        : block.lines.map(inline).join('/'),
    )
    .join(' | ')

test.each([
  ['**Bold** and *em*, __too__', 'strong<Bold> and emphasis<em>, strong<too>'],
  ['a ** b', 'a ** b'],
  ['*a**b*', 'emphasis<a**b>'],
  ['*a **b***', 'emphasis<a strong<b>>'],
  ['`*x*` and *open', 'code<*x*> and *open'],
  ['[**mail**](mailto:team) [b](HTTPS://x.y)', 'mailto:team<strong<mail>> HTTPS://x.y<b>'],
  [
    '[a](javascript:alert) [](http://x) [b](http://x y)',
    '[a](javascript:alert) [](http://x) [b](http://x y)',
  ],
  ['## Title\none\n \ntwo', 'strong<Title>/one | two'],
  ['### **Why** it *works*', 'strong<strong<Why> it emphasis<works>>'],
  ['1) one\n2. two\n- three\n• four\nend', 'ol: one/two | ul: three/four | end'],
])('%j', (text, outline) => expect(outlineOf(text)).toBe(outline))

test('while streaming, an open marker runs to the end and an unfinished one is not shown', () => {
  expect(outlineOf('Hello **wor', true)).toBe('Hello strong<wor>')
  expect(outlineOf('Hello **', true)).toBe('Hello ')
})

// Each piece opens something that is never closed, repeated 200,000 times, which would expose both
// a search repeated for each opening and unlimited nesting.
test.each(['[', '*', '[a](', '__`*'])(
  'a flood of %j neither hangs nor overflows the stack',
  (piece) => {
    for (const isStreaming of [true, false])
      expect(outlineOf(`${piece.repeat(200_000)}end`, isStreaming)).toContain('end')
  },
)
