/*
 * Decides which demos exist and in what order a person sees them. The order comes from the creator
 * type or the default, and each id is looked up in DEMO_SOURCES for its title and picture. The
 * edit demo has no entry there and is slotted in afterwards.
 */
import type { CreatorType } from '../../foundation/api/index.ts'
import type { DemoMenuEntry } from '../../shell/demos/index.ts'
import {
  DEMO_SOURCES,
  type DemoSource,
  type DemoSourceId,
  sourceAddressesOf,
} from './demo-sources.ts'
import { editLookOf } from './edit-looks.ts'

const EDIT_DEMO_ID = 'edit'
const DEFAULT_DEMO_ORDER: readonly DemoSourceId[] = ['stream', 'gaming', 'podcast', 'youtube']
/**
 * A type left out here gets the default order. Each list has to name all four sources, since a
 * missing one would vanish from that person's menu.
 */
const DEMO_ORDER_BY_CONTENT_TYPE: Partial<Record<CreatorType, readonly DemoSourceId[]>> = {
  PODCASTER: ['podcast', 'stream', 'gaming', 'youtube'],
  YOUTUBER: ['youtube', 'stream', 'podcast', 'gaming'],
}

export type DemoId = typeof EDIT_DEMO_ID | DemoSourceId

export function isDemoId(value: unknown): value is DemoId {
  // Compares with the list instead of looking up a key, so inherited names do not pass.
  return value === EDIT_DEMO_ID || DEFAULT_DEMO_ORDER.some((id) => id === value)
}

/** Null for the demo of an edit, which has no long source. */
export function demoOf(id: DemoId): DemoSource | null {
  return id === EDIT_DEMO_ID ? null : DEMO_SOURCES[id]
}

/** The demos, beginning with those closest to what the person makes. */
export function demoMenuFor(contentType: CreatorType | null): DemoMenuEntry[] {
  const order = (contentType && DEMO_ORDER_BY_CONTENT_TYPE[contentType]) ?? DEFAULT_DEMO_ORDER
  const clips = order.map((id): DemoMenuEntry => {
    const source = DEMO_SOURCES[id]
    const thumbnailUrl = sourceAddressesOf(source).sourceThumbnailUrl
    return { id, kind: 'clips', titleKey: source.label, thumbnailUrl }
  })
  // SHORTS_REELS has the edit first, the rest have it second: PODCASTER gets podcast, edit,
  // stream, gaming, youtube.
  return clips.toSpliced(contentType === 'SHORTS_REELS' ? 0 : 1, 0, {
    id: EDIT_DEMO_ID,
    kind: 'edit',
    titleKey: 'workspace:demos.items.edit',
    thumbnailUrl: editLookOf().thumbnailUrl,
  })
}
