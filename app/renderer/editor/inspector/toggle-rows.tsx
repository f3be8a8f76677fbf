/*
 * Draws settings rows that pair a labelled switch with one or two colour buttons. The rows keep no
 * state: whether the switch is on and which colours are set comes in by props, and changes leave
 * through the callbacks and edit makers. The colour buttons exist only while the switch is on.
 */
import type { ProjectEdit } from '@kavrix/editor-document'

import { Switch } from '../../design-system/index.ts'
import type { EditorHost } from '../host/index.ts'
import { ColourSwatchButton } from './colour-swatch-button.tsx'
import type { EditMaker } from './live-edit.ts'

type LabelledSwitchProps = { label: string; enabled: boolean; onToggle: (enabled: boolean) => void }

function LabelledSwitch({ label, enabled, onToggle }: LabelledSwitchProps) {
  // The label element wraps the switch, so a press on the text toggles it as well.
  return (
    <label className="flex min-h-7 min-w-0 flex-1 cursor-pointer items-center gap-2.5 text-body-2">
      <Switch size="sm" checked={enabled} onCheckedChange={onToggle} />
      {label}
    </label>
  )
}

/**
 * Without a colour or its edit maker the row is a plain switch, even when turned on.
 */
type ColourToggleRowProps = LabelledSwitchProps & {
  host: EditorHost
  color?: string
  colorEdit?: EditMaker<string>
}

/**
 * An empty span holds the place at the end while there is no colour button, so that the row does
 * not close up when the switch changes.
 */
export function ColourToggleRow({ host, color, colorEdit, ...toggle }: ColourToggleRowProps) {
  return (
    <div className="flex items-center gap-2">
      <LabelledSwitch {...toggle} />
      {toggle.enabled && color && colorEdit ? (
        <ColourSwatchButton host={host} label={toggle.label} value={color} edit={colorEdit} />
      ) : (
        <span className="size-7 shrink-0" />
      )}
    </div>
  )
}

type GradientToggleRowProps = LabelledSwitchProps & {
  host: EditorHost
  colors: readonly [string, string]
  colorEdit: (index: 0 | 1, colour: string) => ProjectEdit
}

/**
 * Each button is tied to its index, so its edit reaches the right one of the two colours. The
 * labels count from one: a row called "Glow" has "Glow 1" and "Glow 2".
 */
export function GradientToggleRow({ host, colors, colorEdit, ...toggle }: GradientToggleRowProps) {
  return (
    <div className="flex items-center gap-2">
      <LabelledSwitch {...toggle} />
      {toggle.enabled &&
        ([0, 1] as const).map((index) => (
          <ColourSwatchButton
            key={index}
            host={host}
            label={`${toggle.label} ${index + 1}`}
            value={colors[index]}
            edit={(colour) => colorEdit(index, colour)}
          />
        ))}
    </div>
  )
}
