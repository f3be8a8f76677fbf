import type { Composition } from '@kavrix/editor-document'
import { layoutOf } from '@kavrix/editor-document/testing'
import type { OpenedMedia } from '@kavrix/engine'
import { useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { page } from 'vitest/browser'

import { mount } from '../../../testing/mount.tsx'
import type { EditorHost } from '../../host/index.ts'
import { createTestHost, OverHost } from '../../testing/index.ts'
import { TimelineProvider } from '../frame/index.ts'
import { contentEndSeconds } from '../rows/index.ts'
import type { TimelinePresets } from '../state/index.ts'

type Options = { opened?: ReadonlyMap<string, OpenedMedia>; presets?: TimelinePresets }

const NONE = new Set<string>()
const STATUS = {
  missing: { blank: NONE, silent: NONE, title: () => undefined },
  media: { processingHashes: NONE, audioWaveUrls: new Map() },
  processingClips: NONE,
}

function TestTimeline({ host, presets }: { host: EditorHost; presets?: TimelinePresets }) {
  const hover = useRef<number | null>(null)
  const [zoom, setZoom] = useState(1)
  return (
    <div style={{ width: 856, height: 420 }}>
      <TimelineProvider
        {...STATUS}
        {...{ host, hover, zoom, presets }}
        visible
        duration={contentEndSeconds(host.project)}
        controls={null}
        collapsed={null}
        onZoom={setZoom}
        onViewport={() => {}}
      />
    </div>
  )
}

/** A timeline that shows eight seconds, at 100 pixels each. */
export async function mountTimeline(project: Composition, { opened, presets }: Options = {}) {
  await page.viewport(900, 500)
  const editor = createTestHost(project, { opened })
  const { container } = mount(
    <OverHost of={editor}>{(host) => <TestTimeline host={host} presets={presets} />}</OverHost>,
  )
  const find = (selector: string) => container.querySelector<HTMLElement>(selector)!
  return {
    ...editor,
    find,
    count: (selector: string) => container.querySelectorAll(selector).length,
    clip: (id: string) => find(`[data-clip-id="${id}"]`),
    layout: () => layoutOf(editor.getHost().project),
    scroller: find('.scrollbar-hidden'),
  }
}

export function fire(target: EventTarget, event: Event): void {
  flushSync(() => target.dispatchEvent(event))
}

/** Presses in the middle of an element, or at `x` pixels from its left edge. */
export function press(element: Element, { x, ...keys }: PointerEventInit & { x?: number } = {}) {
  const { left, top, width, height } = element.getBoundingClientRect()
  let place = { clientX: left + (x ?? width / 2), clientY: top + height / 2 }
  const send = (target: EventTarget, type: string) =>
    fire(target, new PointerEvent(type, { bubbles: true, cancelable: true, ...keys, ...place }))
  send(element, 'pointerdown')
  const hand = {
    by(right: number, down = 0) {
      place = { clientX: place.clientX + right, clientY: place.clientY + down }
      send(window, 'pointermove')
      return hand
    },
    release() {
      send(window, 'pointerup')
      // As browsers do, which tell a click's place in whole pixels.
      place = { clientX: Math.floor(place.clientX), clientY: Math.floor(place.clientY) }
      send(element, 'click')
    },
    cancel: () => send(window, 'pointercancel'),
  }
  return hand
}
