import {
  parseCssColor,
  type ProjectEdit,
  secondsToTicks,
  ticksToSeconds,
  type Transition,
} from '@kavrix/editor-document'
import { fromUniformName, TRANSITIONS } from '@kavrix/engine/presets'
import { useTranslation } from 'react-i18next'

import { toHexColor } from '../../../design-system/index.ts'
import type { EditorHost } from '../../host/index.ts'
import { ColourSwatchButton, SliderField } from '../../inspector/index.ts'
import { PresetCard } from '../presets/index.ts'
import { SwatchRow, TransitionPalettePicker } from './transition-palette-picker.tsx'

const SHORTEST_SECONDS = 0.1

type TransitionEditing = {
  host: EditorHost
  transition: Transition
  editTo: (transition: Transition) => ProjectEdit
  onApplied: () => void
}

type TransitionSettingsProps = TransitionEditing & {
  title: string
  maxSeconds: number
  onRemove: () => void
}

export function TransitionSettings(props: TransitionSettingsProps) {
  const { host, transition, editTo, onApplied, maxSeconds } = props
  const { t } = useTranslation('editor')
  const { overlay } = transition
  const seconds = ticksToSeconds(transition.beforeTicks + transition.afterTicks)
  return (
    <PresetCard title={props.title} onRemove={props.onRemove}>
      <SliderField
        host={host}
        label={t('transition_sidebar.duration_label')}
        min={SHORTEST_SECONDS}
        max={Math.max(SHORTEST_SECONDS, maxSeconds)}
        step={0.1}
        value={Math.min(maxSeconds, Math.round(seconds * 10) / 10)}
        edit={(length) => {
          const half = secondsToTicks(length / 2)
          return editTo({ ...transition, beforeTicks: half, afterTicks: half })
        }}
        onApplied={onApplied}
      />
      <ShaderColours {...props} />
      {overlay?.kind === 'lottie' && overlay.palette && (
        <TransitionPalettePicker
          host={host}
          palette={overlay.palette}
          edit={(palette) => editTo({ ...transition, overlay: { ...overlay, palette } })}
          onApplied={onApplied}
        />
      )}
    </PresetCard>
  )
}

function ShaderColours({ host, transition, editTo, onApplied }: TransitionEditing) {
  const { t } = useTranslation('editor')
  const { shader } = transition
  const colours = TRANSITIONS.find(({ id }) => id === shader?.type)?.properties.filter(
    ({ type }) => type === 'rgb' || type === 'rgba',
  )
  if (!shader || !colours?.length) return null
  const values: Record<string, unknown> = shader
  return (
    <SwatchRow title={t('transition_sidebar.colors_label')}>
      {colours.map(({ name, label, defaultValue }) => {
        const key = fromUniformName(name)
        const channels = (values[key] ?? defaultValue) as number[]
        const [r = 0, g = 0, b = 0] = channels.map((channel) => Math.round(channel * 255))
        return (
          <ColourSwatchButton
            key={key}
            host={host}
            label={label || key}
            value={toHexColor({ r, g, b })}
            edit={(colour) => {
              const picked = [...parseCssColor(colour).slice(0, 3), ...channels.slice(3)]
              return editTo({ ...transition, shader: { ...shader, [key]: picked } })
            }}
            onApplied={onApplied}
          />
        )
      })}
    </SwatchRow>
  )
}
