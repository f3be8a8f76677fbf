/*
 * Describes what is saved about a scene's surroundings: palettes, backgrounds and the layout that
 * splits a canvas into cells. The small descriptors are combined into `layoutKeys`, a bare record
 * of clip keys. `palette` is shared with the transition records, so a change to it reaches them
 * too.
 */
import {
  boolean,
  each,
  list,
  nonRendering,
  number,
  numberMap,
  numbers,
  object,
  oneOf,
  orNull,
  type Stored,
  text,
  union,
} from '../shape.ts'
import { gradientStops } from './text-styles.ts'

/**
 * `colors` is typed as `[number, text]` pairs, such as `[[0, '#ffffff']]`, and is not a plain list
 * of colours.
 */
export const palette = object({
  id: union(text, number),
  ...each(text, 'palette', 'group'),
  colors: numberMap(text),
})
export type LegacyPalette = Stored<typeof palette>

/**
 * The single-value `kind` tells the object alternatives apart. Null stands first here, while
 * `orNull` puts it last, and that order bears on the message given for a mismatch.
 */
export const backgroundSpec = union(
  oneOf(null),
  object({ kind: oneOf('color'), color: text }),
  object({ kind: oneOf('gradient'), presetId: text, angle: number, stops: gradientStops }),
  object({ kind: oneOf('image'), ...each(text, 'mediaId', 'url', 'assetId', 'textureId') }),
  object({ kind: oneOf('motion'), ...each(text, 'assetId', 'url'), palette }),
)

const layoutFields = { ...each(text, 'layoutId', 'mainCellId'), splits: orNull(list(number)) }

/**
 * Shared by both layout forms; a group's assignment adds `duplicateClipId`, a template's cell does
 * not.
 */
const cellFields = {
  cellId: text,
  sourceCropRegion: orNull(numbers('x', 'y', 'width', 'height')),
  cellTransform: orNull(numbers('offsetX', 'offsetY', 'scaleFactor', 'rotation')),
}

const layoutGroup = union(
  oneOf(null),
  object({
    ...layoutFields,
    cellAssignments: list(object({ ...cellFields, duplicateClipId: text })),
  }),
)

const layoutLink = union(
  oneOf(null),
  object({ ...each(text, 'groupId', 'cellId'), isMain: boolean }),
)

const templateLayout = object({
  ...layoutFields,
  focus: orNull(numbers('x', 'y')),
  cells: list(object(cellFields)),
})

export const layoutKeys = {
  layoutGroup,
  layoutLink,
  ...nonRendering({ smartTemplateLayout: orNull(templateLayout) }),
  ...each(backgroundSpec, 'sceneBackground', 'sceneBackgroundSpec', 'smartTemplateBackground'),
  ...each(text, 'sceneBackgroundOwnerId', 'motionBackgroundOwnerId'),
  sceneBackgroundNeedsFit: boolean,
  sceneBackgroundLoopWindow: numbers('start', 'span'),
  ...each(palette, 'motionBackgroundPalette', 'motionBackgroundSourcePalette'),
  motionBackgroundNaturalOffset: number,
  wrapMode: oneOf('repeat'),
}
