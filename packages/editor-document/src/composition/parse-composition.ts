/*
 * Turns an unknown value into a frozen project or a list of issues, in up to three attempts. A
 * value already marked as a project is copied at its top level and settled at once. A value that
 * holds marked records goes through the reusing schemas, which pass those records on by identity
 * and parse the rest. When nothing is marked, or that attempt fails, the whole schema runs, and
 * its issues are the ones a caller sees. Settling marks and freezes the parsed records, which is
 * what lets a later call find them again.
 */
import { captionStyleWith, Transcripts } from '../captions/index.ts'
import {
  allLayers,
  type Composition,
  compositionFields,
  CompositionTimeline,
  CutMaterial,
  Layer,
  TimelineItem,
  type VideoClip,
} from '../items/index.ts'
import { obeys, z } from '../schema.ts'
import { deepFreeze } from '../structure.ts'
import { isValidated, markValidated, type ValidatedRole } from '../validated.ts'
import { validateComposition } from './document-rules.ts'
import { SchemaError, type SchemaIssue, schemaIssuesOf } from './schema-error.ts'

/**
 * The document rules are part of this schema, while `reusingComposition` lacks them, so the
 * reusing attempt has to call `validateComposition` itself.
 */
const wholeComposition = compositionFields.superRefine(obeys(validateComposition))

export type CompositionResult =
  | { success: true; project: Composition }
  | { success: false; issues: SchemaIssue[] }

/** The project that a value holds, frozen, or a `SchemaError` with everything that is wrong. */
export function parseComposition(value: unknown): Composition {
  const result = safeParseComposition(value)
  if (!result.success) throw new SchemaError(result.issues)
  return result.project
}

/**
 * Records that came out of here before are taken over as the same objects, so an edit costs no more
 * than what it made new. Only the full check tells the issues in their fixed order.
 */
export function safeParseComposition(value: unknown): CompositionResult {
  if (isValidated(value, 'project')) {
    // The caller gets a new top-level object whose parts are the same objects as before.
    return { success: true, project: settleRecord({ ...(value as Composition) }, 'project') }
  }
  // A failure of this attempt, in the schema or in the document rules, is not reported; control
  // falls through to the full check below.
  const reused = holdsValidated(value) ? reusingComposition.safeParse(value) : undefined
  if (reused?.success && validateComposition(reused.data).length === 0) {
    return { success: true, project: settle(reused.data) }
  }
  const whole = wholeComposition.safeParse(value)
  return whole.success
    ? { success: true, project: settle(whole.data) }
    : { success: false, issues: schemaIssuesOf(whole.error) }
}

/** An importer that repairs a project reads it many times, and has nothing to reuse. */
function holdsValidated(value: unknown): boolean {
  // Nothing is known about the value yet, so the cast proves nothing; the `?? {}` and the optional
  // chaining carry null and absent parts through to false.
  const { captions, timeline } = (value ?? {}) as Partial<Composition>
  return (
    isValidated(captions) ||
    isValidated(captions?.transcripts) ||
    [timeline?.layers, timeline?.layersAboveCaptions].some(holdsValidatedItems)
  )
}

function holdsValidatedItems(layers: unknown): boolean {
  return (
    Array.isArray(layers) &&
    layers.some(
      (layer: Partial<Layer> | undefined) =>
        isValidated(layer) ||
        (Array.isArray(layer?.clips) && layer.clips.some((item) => isValidated(item))),
    )
  )
}

/**
 * An edited layer is a new object that may still hold old clips. With 200 clips of which one is
 * new, 199 are passed on and one is parsed.
 */
const reusingLayer = Layer.extend({
  clips: reusingList({ safeParse: parseItem }, 'item'),
})

const reusingComposition = compositionFields.extend({
  captions: reusing(captionStyleWith(reusing(Transcripts, 'transcripts')), 'captions').optional(),
  timeline: CompositionTimeline.extend({
    layers: reusingList(reusingLayer, 'layer'),
    layersAboveCaptions: reusingList(reusingLayer, 'layer').optional(),
    cutMaterial: reusing(CutMaterial, 'cutMaterial').optional(),
  }),
})

function reusing<Value extends object>(schema: z.ZodType<Value>, role: ValidatedRole) {
  return z.unknown().transform((value, context): Value => {
    if (isValidated(value, role)) return value as Value
    const parsed = schema.safeParse(value)
    return parsed.success ? parsed.data : refuse(context)
  })
}

/** A film may carry thousands of words of its own, which most edits of it leave alone. */
function parseItem(value: unknown): z.ZodSafeParseResult<TimelineItem> {
  // Marked words are taken off before the item is parsed and put back on the result as the same
  // object, so the schema does not walk them. A failed parse has no data and is returned as it is.
  const { captioned, ...fields } = (value ?? {}) as Partial<VideoClip>
  if (!captioned || !isValidated(captioned.words, 'words')) return TimelineItem.safeParse(value)
  const { words, ...settings } = captioned
  const parsed = TimelineItem.safeParse({ ...fields, captioned: settings })
  const item = parsed.data
  if (item?.kind === 'video' && item.captioned) item.captioned.words = words
  return parsed
}

function reusingList<Value extends object>(
  schema: Pick<z.ZodType<Value>, 'safeParse'>,
  role: ValidatedRole,
) {
  return z.unknown().transform((list, context): Value[] => {
    if (!Array.isArray(list)) return refuse(context)
    const values: Value[] = []
    for (const entry of list) {
      if (isValidated(entry, role)) {
        values.push(entry)
      } else {
        const parsed = schema.safeParse(entry)
        // One bad entry refuses the whole list, since a partial list could not stand for the
        // value.
        if (!parsed.success) return refuse(context)
        values.push(parsed.data)
      }
    }
    return values
  })
}

/** The full check finds the true issue. */
function refuse(context: z.RefinementCtx<unknown>): never {
  // Adding the issue is what makes the parse fail. Its text never reaches a caller, because the
  // issues of the reusing attempt are dropped.
  context.addIssue({ code: 'custom', message: 'Refused' })
  return z.NEVER
}

function settle(project: Composition): Composition {
  for (const layer of allLayers(project)) {
    // A marked layer was settled together with its clips, so they need no second walk.
    if (isValidated(layer)) continue
    for (const item of layer.clips) {
      // Words get a mark of their own, apart from their item, because `parseItem` looks for it
      // when the item around them has changed.
      if (item.kind === 'video' && item.captioned?.words) {
        settleRecord(item.captioned.words, 'words')
      }
      settleRecord(item, 'item')
    }
    settleRecord(layer, 'layer')
  }
  if (project.captions) {
    settleRecord(project.captions.transcripts, 'transcripts')
    settleRecord(project.captions, 'captions')
  }
  if (project.timeline.cutMaterial) settleRecord(project.timeline.cutMaterial, 'cutMaterial')
  return settleRecord(project, 'project')
}

function settleRecord<Value extends object>(value: Value, role: ValidatedRole): Value {
  // A reused record was frozen when it was first marked, so it is left alone.
  if (isValidated(value)) return value
  markValidated(value, role)
  return deepFreeze(value)
}
