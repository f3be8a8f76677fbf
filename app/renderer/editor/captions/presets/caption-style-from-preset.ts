/*
 * Converts a stored caption preset into the editor's settings by way of the project importer. The
 * preset is wrapped in a small stored project with one video and one caption, that project is
 * imported, and the caption sections are picked out of the result. The id and scale are then added
 * from the preset itself.
 */
import type { Composition } from '@kavrix/editor-document'
import { importStoredProjectSync } from '@kavrix/project-import'
import type { PublicCaptionStyle } from '@kavrix/service-records'

import { storedProjectOf } from '../../stored-project.ts'
import type { ScaledCaptionStyle } from '../settings/index.ts'

/**
 * Must match the order in `rowsAround`, where the captions are the second row; errors at other
 * paths do not reject the style.
 */
const CAPTION_ROW_PATH = 'timeline.layers[1]'

const captionSettingSections = [
  'style',
  'activeWord',
  'activeLine',
  'keepWordStyle',
  'keepLineStyle',
  'layout',
  'animations',
] as const

/** The importer decides what a stored configuration means, so it looks as in a converted project. */
function captionSettingsFromLegacy(config: unknown, project: Composition): ScaledCaptionStyle {
  const imported = importStoredProjectSync(storedProjectOf(project, rowsAround(config, project)))
  const errors = imported.issues.filter(
    ({ severity, path }) => severity === 'error' && path?.startsWith(CAPTION_ROW_PATH),
  )
  const captions = imported.project?.captions
  if (errors.length > 0 || !captions) {
    // Fails as well if the import yields no captions without an error in this row, and then says
    // so.
    const reasons = errors.map(({ code, message }) => `${code}: ${message}`).join('; ')
    throw new Error(`Caption style cannot be applied: ${reasons || 'no captions'}`)
  }
  // Missing sections get no key at all, so spreading the result over other settings does not
  // overwrite these with undefined.
  const sections = captionSettingSections.filter((section) => captions[section] !== undefined)
  return Object.fromEntries(
    sections.map((section) => [section, captions[section]]),
  ) as ScaledCaptionStyle
}

export function captionStyleFromPreset(
  { id, data }: Pick<PublicCaptionStyle, 'id' | 'data'>,
  project: Composition,
): ScaledCaptionStyle {
  const settings = captionSettingsFromLegacy(data, project)
  // Read from the raw data, as placement is not among the sections picked above; anything but a
  // number is ignored.
  const scale = (data as { scale?: unknown } | null | undefined)?.scale
  return { ...settings, presetId: String(id), ...(typeof scale === 'number' && { scale }) }
}

/**
 * The video fills the display around its centre, and the caption refers to it by id.
 */
function rowsAround(config: unknown, { display: { width, height } }: Composition) {
  const span = { startTime: 0, duration: 1 }
  const video = {
    id: 'source',
    type: 'video',
    mediaDataId: 'source',
    ...span,
    leftTrim: 0,
    rightTrim: 0,
    style: { width, height, position: [width / 2, height / 2], scale: [1, 1] },
  }
  const caption = {
    id: 'caption',
    type: 'CaptionClip',
    ...span,
    subtitles: [],
    config,
    customData: [['videoClipId', 'source']],
  }
  return [
    { id: 'source', clips: [video] },
    { id: 'captions', clips: [caption] },
  ]
}
