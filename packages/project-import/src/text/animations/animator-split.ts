/*
 * Rewrites the selector, stagger and pivot settings of a stored text animator as one split record,
 * filling in the stored format's defaults. splitOf reads the main selector first, because its
 * `basedOn` decides the unit and every extra range selector has to agree with it. Whole-text
 * animators take a separate way out: they reduce to the unit alone, or throw.
 */
import { recordOrEmpty, type SavedRecord } from '../../saved-values.ts'
import { convertTextEasing } from './text-easing.ts'

export const DEFAULT_STAGGER = 0.5

const SPLIT_UNITS = new Map<unknown, string>([
  ['chars', 'char'],
  ['words', 'word'],
  ['lines', 'line'],
  ['all', 'whole'],
])
/** At the middle of the text these shapes, like every easing, select it fully. */
const EVEN_SHAPES = new Set<unknown>(['square', 'ramp_up', 'smooth'])

/** How an animator cuts the text up and weights the pieces, before validation. */
export function splitOf(animator: SavedRecord, clip: SavedRecord): SavedRecord {
  const main = recordOrEmpty(animator.selector)
  const by = SPLIT_UNITS.get(main.basedOn)
  const selector = rangeSelectorOf(main)
  const extraSelectors = Array.isArray(animator.selectors)
    ? animator.selectors.map((extra) => extraSelectorOf(recordOrEmpty(extra), main.basedOn))
    : undefined
  // Worked out before the whole-text branch, so an easing that cannot be converted fails there as
  // well.
  const stagger = staggerOf(animator)
  if (by === 'whole') {
    // An empty list of extra selectors counts as none.
    if (selectsEvenly(selector) && !extraSelectors?.length) return { by }
    throw new Error(
      'A whole-text animator with a selecting selector or extra selectors has no decided shape',
    )
  }
  const grouping = animator.anchorGrouping ?? clip.anchorGrouping ?? 'character'
  // The clip's alignment is inherited only while the animator has no grouping of its own; an
  // alignment on the animator wins in either case.
  const clipNudge = animator.anchorGrouping ? undefined : clip.groupingAlignment
  return {
    by,
    selector,
    extraSelectors,
    stagger,
    pivot: grouping === 'character' ? 'self' : grouping,
    pivotNudge: animator.groupingAlignment ?? clipNudge,
  }
}

function rangeSelectorOf(stored: SavedRecord): SavedRecord {
  const { easing, gsapEase } = stored
  // An easing takes the place of a stored `shape`; without either, the shape is "smooth".
  const isEased = easing || gsapEase
  return {
    start: stored.start ?? 0,
    end: stored.end ?? 100,
    offset: stored.offset ?? 0,
    amount: stored.amount ?? 100,
    feather: stored.feather ?? 25,
    easeLow: stored.easeLow ?? 0,
    easeHigh: stored.easeHigh ?? 100,
    mode: stored.mode ?? 'add',
    shape: isEased ? { easing: convertTextEasing(easing, gsapEase) } : (stored.shape ?? 'smooth'),
    order:
      stored.randomizeOrder === true ? { random: { seed: stored.randomSeed ?? 0 } } : 'forward',
  }
}

function extraSelectorOf(stored: SavedRecord, mainBasedOn: unknown): SavedRecord {
  const { kind, basedOn } = stored
  if (kind === 'wiggly') return { ...stored, seed: stored.randomSeed }
  // An extra selector may leave `basedOn` out and then follows the animator.
  if (basedOn !== undefined && basedOn !== mainBasedOn) {
    throw new Error(
      `Extra selector splits by ${basedOn} while the animator splits by ${mainBasedOn}`,
    )
  }
  return { kind: 'range', ...rangeSelectorOf(stored) }
}

function staggerOf(animator: SavedRecord): SavedRecord {
  const periods = animator.loopStagger
  return {
    amount: animator.stagger ?? DEFAULT_STAGGER,
    easing: convertTextEasing(animator.staggerEasing, animator.staggerGsapEase),
    reverse: animator.staggerReverse ?? false,
    loopOffset: periods === undefined ? undefined : { periods, per: 'index' },
  }
}

/**
 * True when the piece at 50 is selected in full. The defaults pass: 0 to 100 spans 50, amount is
 * 100, the easing limits are 0 and 100, and "smooth" is an even shape. A start of 60 fails.
 */
function selectsEvenly({ start, end, amount, easeLow, easeHigh, mode, shape }: SavedRecord) {
  const holdsMiddle = Number(start) <= 50 && Number(end) >= 50
  const isFull = amount === 100 && easeLow === 0 && easeHigh === 100 && mode === 'add'
  return holdsMiddle && isFull && (typeof shape === 'object' || EVEN_SHAPES.has(shape))
}
