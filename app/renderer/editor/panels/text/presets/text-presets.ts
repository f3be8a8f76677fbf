/*
 * Builds text clips by writing a stored text record and letting the project importer read it, so
 * no clip is put together by hand. The default text and the hook text differ only in the style
 * they write; both go through importTextPreset, as do the animation presets. The clips start at 0
 * unless the caller sets a start.
 */
import type { Composition, TextClip, Tick } from '@kavrix/editor-document'
import { importStoredProjectSync } from '@kavrix/project-import'

import { storedProjectOf } from '../../../stored-project.ts'

const DEFAULT_TEXT_SECONDS = 5

/**
 * Spread first in both styles, so that the fields after it can add to it or override it.
 */
const PLAIN_STYLE = {
  fontFamily: 'Roboto',
  fontStyle: 'normal',
  letterSpacing: 0,
  padding: 0,
  align: 'center',
  verticalAnchor: 'center',
  scale: [1, 1],
}

const hookTextStyleLooks = {
  box: { fill: '#000000', backgroundColor: '#ffffff' },
  highlight: { fill: '#000000', backgroundColor: '#facc15' },
  shadow: {
    fill: '#ffffff',
    stroke: '#000000',
    strokeThickness: 8,
    dropShadow: true,
    dropShadowColor: '#000000',
    dropShadowBlur: 16,
    dropShadowDistance: 0,
  },
  // A glow's radius is in em: 24 pixels at the size that a display 1080 wide gives.
  neon: { fill: '#fdf4ff', glow: true, glowColor: '#d946ef', glowRadius: 24 / 38, glowStrength: 3 },
}

/** `y` is the middle of the text, as a fraction of the display's height. */
type HookText = { value: string; style: keyof typeof hookTextStyleLooks; y: number }

type TextRecord = { id: string; text: string; duration: number } & Record<string, unknown>

/** The importer alone decides what a record's fields mean, so presets look as saved texts do. */
export function importTextPreset(project: Composition, record: TextRecord): TextClip {
  // The record is the only clip on the only layer, which is why the result is read from the first
  // place of each below.
  const clips = [{ type: 'CustomTextClip', startTime: 0, ...record }]
  const imported = importStoredProjectSync(storedProjectOf(project, [{ id: 'layer', clips }]))
  // Issues of a lesser severity do not stop the import.
  const errors = imported.issues.filter(({ severity }) => severity === 'error')
  if (errors.length > 0) {
    throw new Error(`Text did not import: ${errors.map(({ message }) => message).join('; ')}`)
  }
  const item = imported.project?.timeline.layers[0]?.clips[0]
  if (item?.kind !== 'text') throw new Error('Text did not import')
  return item
}

export function defaultTextClip(
  project: Composition,
  {
    id,
    value,
    fontSize,
    startTicks,
  }: { id: string; value: string; fontSize: number; startTicks: Tick },
): TextClip {
  const { width, height } = project.display
  const style = {
    ...PLAIN_STYLE,
    fontSize,
    fill: '#FFFFFF',
    fontWeight: 'normal',
    lineHeight: 1.2,
    wordWrap: false,
    position: [width / 2, height / 2],
  }
  const record = { id, text: value, duration: DEFAULT_TEXT_SECONDS, style }
  // The record was imported with a start of 0, so the wanted start is set on the finished clip.
  return { ...importTextPreset(project, record), startTicks }
}

export function hookTextPresetClip(
  project: Composition,
  { id, text }: { id: string; text: HookText },
  seconds: number,
): TextClip {
  const { width, height } = project.display
  // 38 pixels on a display 1080 wide, and in proportion elsewhere: a width of 720 gives 25.33,
  // rounded to 25.
  const fontSize = Math.round((width * 38) / 1080)
  const look = hookTextStyleLooks[text.style]
  // The look comes after the shared fields. Only looks with a background get padding and rounded
  // corners, both tied to the font size: at 38 the padding is 22.8, rounded to 23 on each of the
  // four sides, and the radius is 21.
  const style = {
    ...PLAIN_STYLE,
    fontSize,
    fontWeight: 'bold',
    lineHeight: 1.375,
    wordWrap: true,
    wordWrapWidth: width * 0.85,
    position: [width / 2, height * text.y],
    ...look,
    ...('backgroundColor' in look && {
      boxPadding: Array.from({ length: 4 }, () => Math.round(fontSize * 0.6)),
      borderRadius: Math.round(fontSize * 0.55),
    }),
  }
  return importTextPreset(project, { id, text: text.value, duration: seconds, style })
}
