/*
 * Shows the choice controls, from radio groups to sliders, in their colours, sizes and disabled
 * forms. Most start from a default value and keep their own state, so they can be tried by hand
 * without any handler here. The two lists of names feed the radio, switch and slider sheets, each
 * name doubling as key and accessible label.
 */
import { CheckIcon, XIcon } from 'lucide-react'

import {
  Checkbox,
  FormField,
  gradientCss,
  GRADIENT_PRESETS,
  RadioGroup,
  RadioGroupItem,
  SegmentedControl,
  Slider,
  SliderThumb,
  SliderTrack,
  Switch,
} from '../index.ts'
import { Row, Sheet } from './sheet.tsx'

/**
 * Given straight to the intent prop. The switch and slider sheets join this list with STATES into
 * nine entries, so the two must not share a name, or React keys would collide.
 */
const INTENTS = ['main', 'support', 'accent', 'basic', 'info', 'neutral'] as const
/**
 * These reach a control in two ways: the radio groups receive them from a surrounding FormField's
 * state, while switches and sliders take them directly as an intent.
 */
const STATES = ['success', 'alert', 'error'] as const

/**
 * The radio items under field states get ids built from the state, such as "success-a" and
 * "error-a", so that no two on the page match. The segmented control has a fixed value and an
 * empty onChange, so picking another option changes nothing here. In the range slider, index ties
 * each thumb to one of the two values, and its own label replaces the shared "Range". The gradient
 * example needs at least five presets, since it reads index 4, and overrides that preset's angle
 * with 90.
 */
export function Choices() {
  return (
    <>
      <Sheet title="Radio group">
        <Row label="intents">
          {INTENTS.map((intent) => (
            <RadioGroup key={intent} intent={intent} defaultValue="a" orientation="horizontal">
              <RadioGroupItem value="a" aria-label={`${intent} a`} />
              <RadioGroupItem value="b" aria-label={`${intent} b`} />
            </RadioGroup>
          ))}
        </Row>
        <Row label="field states">
          {STATES.map((state) => (
            <FormField key={state} state={state}>
              <RadioGroup defaultValue="a" orientation="horizontal">
                <RadioGroupItem id={`${state}-a`} value="a" aria-label={`${state} a`} />
                <RadioGroupItem id={`${state}-b`} value="b" aria-label={`${state} b`} />
              </RadioGroup>
            </FormField>
          ))}
          <RadioGroup defaultValue="a" orientation="horizontal" disabled>
            <RadioGroupItem value="a" aria-label="disabled a" />
            <RadioGroupItem value="b" aria-label="disabled b" />
          </RadioGroup>
        </Row>
      </Sheet>
      <Sheet title="Switch and checkbox">
        <Row label="switch">
          {[...INTENTS, ...STATES].map((intent) => (
            <Switch key={intent} intent={intent} defaultChecked aria-label={intent} />
          ))}
          <Switch aria-label="Off" />
          <Switch size="sm" aria-label="Small, off" />
          <Switch size="sm" defaultChecked aria-label="Small, on" />
          <Switch defaultChecked checkedIcon={<CheckIcon />} aria-label="With icon, on" />
          <Switch uncheckedIcon={<XIcon />} aria-label="With icon, off" />
          <Switch disabled aria-label="Disabled, off" />
          <Switch disabled defaultChecked aria-label="Disabled, on" />
        </Row>
        <Row label="checkbox">
          <Checkbox aria-label="Off" />
          <Checkbox defaultChecked aria-label="On" />
          <Checkbox checked="indeterminate" aria-label="Some" />
          <Checkbox disabled aria-label="Disabled, off" />
          <Checkbox disabled defaultChecked aria-label="Disabled, on" />
        </Row>
      </Sheet>
      <Sheet title="Segmented control">
        <Row label="speed">
          <SegmentedControl
            ariaLabel="Speed"
            value="normal"
            onChange={() => {}}
            options={[
              { value: 'slow', label: 'Slow' },
              { value: 'normal', label: 'Normal' },
              { value: 'fast', label: 'Fast' },
              { value: 'off', label: 'Off', disabled: true },
            ]}
          />
        </Row>
      </Sheet>
      <Sheet title="Slider">
        <div className="grid grid-cols-4 gap-6">
          {[...INTENTS, ...STATES].map((intent) => (
            <Slider
              key={intent}
              intent={intent}
              shape="rounded"
              defaultValue={[40]}
              aria-label={intent}
            >
              <SliderTrack />
              <SliderThumb />
            </Slider>
          ))}
          <Slider defaultValue={[20, 70]} aria-label="Range">
            <SliderTrack />
            <SliderThumb index={0} aria-label="From" />
            <SliderThumb index={1} aria-label="To" />
          </Slider>
          <Slider shape="rounded" defaultValue={[70]} aria-label="Gradient">
            <SliderTrack gradient={gradientCss({ ...GRADIENT_PRESETS[4]!, angle: 90 })} />
            <SliderThumb />
          </Slider>
          <Slider shape="rounded" disabled defaultValue={[40]} aria-label="Disabled">
            <SliderTrack />
            <SliderThumb />
          </Slider>
        </div>
      </Sheet>
    </>
  )
}
