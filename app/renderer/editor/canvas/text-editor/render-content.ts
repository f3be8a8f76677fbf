import { SENTINEL } from './editable-dom.ts'
import { editorSpans } from './editor-spans.ts'
import type { RichTextSnapshot } from './rich-text-snapshot.ts'
import { type TextCss, textStyleToCss } from './text-css.ts'

function spanOf(css: TextCss, content: string | Node): HTMLSpanElement {
  const span = document.createElement('span')
  const { WebkitTextStroke = '', ...plain } = css
  Object.assign(span.style, plain, { webkitTextStroke: WebkitTextStroke })
  span.append(content)
  return span
}

/** Fills the editable element with the text, styled run by run. */
export function renderContent(
  element: HTMLElement,
  value: string,
  { style, runs: styledRuns, linePitchPx }: RichTextSnapshot,
  scale: number,
): void {
  const runs = styledRuns.length > 0 ? styledRuns : [{ start: 0, end: value.length, style: {} }]
  const css = runs.map((run) => textStyleToCss(style, run.style, linePitchPx, scale))
  const spans = editorSpans(value, runs).map(({ run, kind, text }) => {
    const own = {
      ...(kind === 'hanging' && { fontSize: '0' }),
      ...(kind === 'space' && { letterSpacing: '0' }),
      ...(kind === 'space' && style.wordWrap && { lineHeight: '0' }),
    }
    return spanOf({ ...css[run], ...own }, text)
  })
  if (value === '' || value.endsWith('\n')) {
    const sentinel = document.createElement('br')
    sentinel.toggleAttribute(SENTINEL)
    spans.push(spanOf(css.at(-1)!, sentinel))
  }
  element.replaceChildren(...spans)
}

/**
 * Shifts the element until its first baseline lies that far below the top of its frame. The page
 * and the renderer place a line's baseline up to a quarter of an em apart.
 */
export function alignBaseline(element: HTMLElement, baseline: number): void {
  // The bottom of an empty inline block is the baseline of its line.
  const probe = document.createElement('span')
  probe.style.display = 'inline-block'
  element.prepend(probe)
  const measured = probe.offsetTop
  probe.remove()
  element.style.top = `${baseline - measured}px`
}
