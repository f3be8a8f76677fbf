import {
  fraction,
  obeys,
  positiveNumber,
  type RuleIssue,
  signedTickCount,
  tickCount,
  z,
} from '../schema.ts'
import { TextStyle } from '../text/index.ts'
import { CaptionAnimation } from './caption-animation.ts'

/** A spoken word, timed in the source of its video. */
export const CaptionWord = z
  .object({
    text: z.string(),
    startTicks: signedTickCount,
    endTicks: signedTickCount,
    phrase: z.number().optional(),
    lineBreak: z.boolean().optional(),
  })
  .refine(({ startTicks, endTicks }) => endTicks >= startTicks, 'Word end precedes its start')
export type CaptionWord = z.infer<typeof CaptionWord>

/** `maxWidth` is a fraction of the display's width. */
export const CaptionLayout = z.object({
  maxLines: z.int().positive(),
  maxWordsPerLine: z.int().positive(),
  maxWidth: positiveNumber,
  breakOnSilenceTicks: tickCount,
})
export type CaptionLayout = z.infer<typeof CaptionLayout>

/** `x` and `y` are fractions of the display, the rotation is in radians. */
export const CaptionPlacement = z.object({
  x: z.number(),
  y: z.number(),
  scaleX: z.number().optional(),
  scaleY: z.number().optional(),
  rotation: z.number().optional(),
})
export type CaptionPlacement = z.infer<typeof CaptionPlacement>

/** The style of the word or line being spoken. */
export const ActiveTextStyle = TextStyle.extend({ padding: z.number().optional() })
export type ActiveTextStyle = z.infer<typeof ActiveTextStyle>

const captionFields = z.object({
  style: TextStyle,
  activeWord: ActiveTextStyle.optional(),
  activeLine: ActiveTextStyle.optional(),
  keepWordStyle: z.boolean().optional(),
  keepLineStyle: z.boolean().optional(),
  layout: CaptionLayout,
  placement: CaptionPlacement,
  animations: z.array(CaptionAnimation).optional(),
  hidden: z.boolean().optional(),
  locale: z.string().optional(),
  presetId: z.string().optional(),
  opacity: fraction.optional(),
})
export type CaptionSettings = z.infer<typeof captionFields>

export function* validateCaptionStyle({
  activeWord,
  activeLine,
}: Partial<CaptionSettings>): Generator<RuleIssue> {
  if (activeWord?.backgrounds?.some(({ around }) => around !== 'word')) {
    const path = ['activeWord', 'backgrounds']
    yield { path, message: 'Active word backgrounds surround each word' }
  }
  if (activeLine?.backgrounds?.some(({ around }) => around !== 'line')) {
    const path = ['activeLine', 'backgrounds']
    yield { path, message: 'Active line backgrounds surround each line' }
  }
}

/** The spoken words of each video, by its asset id. */
export const Transcripts = z.record(z.string(), z.array(CaptionWord))
export type Transcripts = z.infer<typeof Transcripts>

export function captionStyleWith(transcripts: z.ZodType<Transcripts>) {
  return captionFields.extend({ transcripts }).superRefine(obeys(validateCaptionStyle))
}

/** The captions of a project. */
export const CaptionStyle = captionStyleWith(Transcripts)
export type CaptionStyle = z.infer<typeof CaptionStyle>

/** What one clip changes of the project's captions; the span is in the clip's source time. */
export const CaptionOverride = captionFields
  .partial()
  .extend({
    fromTicks: signedTickCount.optional(),
    toTicks: signedTickCount.optional(),
    words: z.array(CaptionWord).optional(),
  })
  .refine(
    ({ fromTicks, toTicks }) =>
      fromTicks === undefined || toTicks === undefined || toTicks >= fromTicks,
    'Caption span is reversed',
  )
  .superRefine(obeys(validateCaptionStyle))
export type CaptionOverride = z.infer<typeof CaptionOverride>
