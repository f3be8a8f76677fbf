/*
 * Describes the saved project from the inside out: rows, the timeline, media, the library and at
 * last the document. Each level has a group of fields, and some have a group of custom-data keys,
 * which the owners pair up. Nested records such as layers, clips and media are skipped by those
 * owners, so the types here add them by hand. Captions, effects and transitions are delegated by
 * key to their policies.
 */
import {
  boolean,
  delegated,
  each,
  list,
  number,
  object,
  oneOf,
  orNull,
  type StoredFields,
  text,
} from '../shape.ts'
import type { LegacySubtitles, LegacySubtitlesManager } from './captions.ts'
import type { LegacyClip, LegacyCustomData } from './clips.ts'
import type {
  LegacyEffectData,
  LegacyFilterData,
  LegacyTransition,
  LegacyTransitionData,
} from './effects.ts'
import { settings } from './settings.ts'

/**
 * Only the type of a record with custom data; the `Owner` that owners.ts exports is a description
 * of accepted members.
 */
type Owner = { customData?: LegacyCustomData }

export const layerFields = {
  ...each(text, 'id', 'name'),
  ...each(boolean, 'visible', 'muted', 'locked'),
  volume: number,
  transitions: delegated<LegacyTransition[]>('EF.layer.transitions', []),
}
/**
 * These keys live in a row's custom data, apart from its fields. `visible` is a field and
 * `isVisible` a key, and nothing here makes them agree.
 */
export const layerKeys = each(boolean, 'isVisible', 'hiddenInTimeline', 'mainLayer')

/** The reader vouches for `id` and `clips` only; it keeps a row whose other fields are wrong. */
type LegacyLayer = StoredFields<typeof layerFields> & Owner & { id: string; clips: LegacyClip[] }

export const timelineFields = each(number, 'startTime', 'fps', 'fitDuration', 'volume')
/**
 * `layers` is required once a timeline exists, though the document's `timeline` may itself be
 * missing.
 */
type LegacyTimeline = StoredFields<typeof timelineFields> & Owner & { layers: LegacyLayer[] }

export const backgroundSource = oneOf('upload', 'catalog')

/**
 * The media policy offers this same group again, so a change here reaches the medium's own fields
 * and the policy together.
 */
export const mediaSourceFields = {
  ...each(text, 'type', 'permanentUrl', 'url', 'hash', 'mimeType', 'thumbnail'),
  data: delegated('B.media.data'),
}
export const mediaFields = {
  ...each(text, 'id', 'name', 'filename'),
  ...mediaSourceFields,
  placeholderClipIds: list(text),
}
export const mediaKeys = {
  ...each(
    boolean,
    'isBackground',
    'smartTemplateV2',
    'smartTemplateV2Thumbnail',
    'smartTemplateV2VideoPreview',
  ),
  backgroundSource,
}
type LegacyMediaEntry = StoredFields<typeof mediaFields> & Owner & { id: string }

/**
 * `media` is not listed, since the library's owner names it among its skipped members; the type
 * below adds it as optional.
 */
export const libraryFields = {
  subtitles: delegated<LegacySubtitles[]>('D.library.subtitles', []),
  effects: delegated<LegacyEffectData[]>('EF.library.effects', []),
  filters: delegated<LegacyFilterData[]>('EF.library.filters', []),
  transitions: delegated<LegacyTransitionData[]>('EF.library.transitions', []),
}
type LegacyLibrary = StoredFields<typeof libraryFields> & Owner & { media?: LegacyMediaEntry[] }

export const documentFields = {
  ...each(text, 'version', 'projectId'),
  createdAt: number,
  display: object({ width: number, height: number, backgroundColor: text }),
  subtitlesManager: delegated<LegacySubtitlesManager>('D.subtitlesManager'),
  settings,
}
/**
 * One custom-data key holds an object of links, each with its own policy key; only `mainLayerId`
 * has its shape here. The second argument fits the kind of value: null for a single id, an empty
 * list or object for several.
 */
export const documentKeys = {
  specialLayers: object({
    mainLayerId: orNull(text),
    captionLayerId: delegated('D.captionLayerId', null),
    captionLayerIdsBySource: delegated('D.captionLayerIdsBySource', {}),
    transitionLayerId: delegated('EF.transitionLayerId', null),
    effectsLayerId: delegated('EF.effectsLayerId', null),
    effectsLayerIds: delegated('EF.effectsLayerIds', []),
    effectOverlayLayerIds: delegated('EF.effectOverlayLayerIds', []),
    effectOverlayAnchors: delegated('EF.effectOverlayAnchors', {}),
  }),
}

/** A project as the older editor saved it. It is only ever read. */
export type LegacyProjectDocument = StoredFields<typeof documentFields> &
  Owner & { timeline?: LegacyTimeline; library?: LegacyLibrary }
