import { TRANSITION_TYPES } from '@kavrix/editor-document'

import { CAMERA_MOTIONS } from './camera-motions.ts'
import type { TransitionDefinition } from './definition.ts'
import { DISSOLVES } from './dissolves.ts'
import { DISTORTIONS } from './distortions.ts'
import { MOVES } from './moves.ts'
import { ZOOMS } from './zooms.ts'

export type { TransitionDefinition }

const ORDER: readonly string[] = [...TRANSITION_TYPES, 'none']

/** In the order in which documents list them; the cut, which they don't store, comes last. */
export const TRANSITIONS: readonly TransitionDefinition[] = [
  ...DISSOLVES,
  ...ZOOMS,
  ...MOVES,
  ...CAMERA_MOTIONS,
  ...DISTORTIONS,
].sort((a, b) => ORDER.indexOf(a.id) - ORDER.indexOf(b.id))
