import { each, number, oneOf } from '../shape.ts'

export const GROUP_TIMES = [
  'groupStart',
  'groupEnd',
  'triggerTime-primary',
  'triggerTime-secondary',
] as const

export const positionReference = oneOf(
  'canvasStart',
  'canvasCenter',
  'canvasEnd',
  'faceStart',
  'faceCenter',
  'faceEnd',
  'betweenStartAndFace',
  'betweenFaceAndEnd',
)

/** What a template pins a clip's start and end to. */
export const timeAnchorFields = each(
  oneOf(...GROUP_TIMES),
  'startTimeReference',
  'endTimeReference',
)

/** What a template pins a clip's place to. */
export const positionAnchorFields = {
  ...each(positionReference, 'positionXReference', 'positionYReference'),
  ...each(number, 'positionXOffsetPercent', 'positionYOffsetPercent'),
}
