import { TRANSITION_WALK_SKIP_KEYS } from '@kavrix/engine/catalogue'
import { TRANSITIONS } from '@kavrix/engine/presets'

import { isRecord } from '../../saved-values.ts'
import { walkStyleGroup } from './walk-styles.ts'
import {
  elementsAt,
  fieldAt,
  type Place,
  type Visitor,
  walkColorValue,
  walkPalette,
  walkText,
} from './walk-values.ts'

/** The transitions of a preset have no fixed shape, so everything below them is searched. */
export function walkTransitions(place: Place, visit: Visitor): void {
  const { value } = place
  for (const element of elementsAt(place)) walkTransitions(element, visit)
  if (!isRecord(value)) return
  const walkEitherForm = (color: Place) => {
    walkText(color, visit)
    walkColorValue(color, visit)
  }
  const definition = TRANSITIONS.find(({ id }) => id === value.shaderType)
  for (const { name, type } of definition?.properties ?? []) {
    if (type === 'rgb' || type === 'rgba')
      walkEitherForm(fieldAt(fieldAt(place, 'parameters'), name))
  }
  walkPalette(place, visit)
  walkStyleGroup([place], visit)
  if (typeof value.type === 'string' && value.type.toLowerCase() === 'color') {
    walkEitherForm(fieldAt(place, 'value'))
  }
  for (const key of Object.keys(value)) {
    if (!TRANSITION_WALK_SKIP_KEYS.has(key)) walkTransitions(fieldAt(place, key), visit)
  }
}
