/*
 * Lays out the transform controls for one visual clip and turns each entered value into a document
 * edit. Position and scale are written with placePart, rotation goes through the measured box, and
 * the look fields write opacity, blend, stroke and text wrapping. FramingFields is added for
 * framed clips only. All values are read from the clip as its selected part shows it, so the edits
 * must carry the same part to reach what is on display.
 */
import {
  type BlendMode,
  isFramedClip,
  setClipBlend,
  setClipOpacity,
  setTextStyle,
  type VisualClip,
} from '@kavrix/editor-document'
import { LinkIcon, RotateCcwIcon, UnlinkIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import {
  Button,
  FieldLabel,
  FormField,
  IconButton,
  Select,
} from '../../../../design-system/index.ts'
import { editOf, type EditorHost } from '../../../host/index.ts'
import { NumberField, SliderField } from '../../../inspector/index.ts'
import {
  type ClipPart,
  degreesOf,
  framePart,
  placePart,
  radiansOf,
  scaleAndTurn,
  type SelectedBoxes,
} from '../placement/index.ts'
import { FieldGroup } from './field-group.tsx'
import { FramingFields } from './framing-fields.tsx'
import { naturalClipSize, resetTransform } from './transform-edits.ts'

const BLEND_MODES: readonly BlendMode[] = ['normal', 'multiply', 'screen', 'add']

type TransformFormProps = {
  host: EditorHost
  /** As its selected part is placed and framed. */
  clip: VisualClip
  /**
   * Names the clip, and the cell within it if there is one, that placePart and framePart write to.
   */
  part: ClipPart
  disabled: boolean
  /** Holds the clip's box alone. */
  selected: SelectedBoxes
  /**
   * Owned by the parent, which passes the setter as onLink.
   */
  isLinked: boolean
  onLink: (isLinked: boolean) => void
}

export function TransformForm(props: TransformFormProps) {
  const { host, clip, part, disabled, selected } = props
  const { t } = useTranslation('native-editor')
  const { display } = host.project
  // Position fields count from the middle of the display. On one 1920 wide, a transform.x of 1160
  // shows as 200, and entering 0 stores 960.
  const centre = { x: display.width / 2, y: display.height / 2 }
  // Rotation is applied as a difference: going from 30 to 45 turns the box by 15 degrees at scale
  // 1. That edit reads the first selected box without a check, so the form must not be rendered
  // with an empty selection.
  const degrees = degreesOf(clip.transform.rotation ?? 0)
  // Only describes the edit. Nothing changes until the button applies it, and resetTransform then
  // works on the project it is given.
  const reset = editOf((project) => resetTransform(project, clip, part, selected.media))
  return (
    <>
      <FieldGroup title={t('editor_form.position')}>
        <div className="grid grid-cols-2 gap-2">
          {(['x', 'y'] as const).map((axis) => (
            <NumberField
              key={axis}
              host={host}
              disabled={disabled}
              label={t(axis)}
              value={clip.transform[axis] - centre[axis]}
              edit={(offset) =>
                editOf((project) => placePart(project, part, { [axis]: offset + centre[axis] }))
              }
            />
          ))}
        </div>
      </FieldGroup>
      <hr className="border-outline" />
      <ScaleFields {...props} />
      <NumberField
        host={host}
        disabled={disabled}
        label={t('editor_form.rotation')}
        unit="°"
        value={degrees}
        edit={(value) =>
          scaleAndTurn(selected, selected.boxes[0]!.box, 1, radiansOf(value - degrees))
        }
      />
      <hr className="border-outline" />
      <LookFields {...props} />
      {isFramedClip(clip) && (
        <FramingFields host={host} clip={clip} part={part} disabled={disabled} />
      )}
      <Button
        variant="tinted"
        intent="basic"
        size="sm"
        className="h-auto min-h-8 rounded-large py-1 text-caption whitespace-normal"
        disabled={disabled}
        onClick={() => host.run(() => host.apply(reset))}
      >
        <RotateCcwIcon />
        {t('editor_form.reset')}
      </Button>
    </>
  )
}

/**
 * Text is scaled by its render scale in a single field. Other clips get a width and a height
 * field, each in percent of the natural size, so 100% means one source pixel per display pixel.
 */
function ScaleFields({
  host,
  clip,
  part,
  disabled,
  selected,
  isLinked,
  onLink,
}: TransformFormProps) {
  const { t } = useTranslation('native-editor')
  // Zero and negative percentages are refused, as they would leave no size to scale from.
  const field = { host, disabled, unit: '%', isValid: (percent: number) => percent > 0 }
  if (clip.kind === 'text') {
    return (
      <NumberField
        {...field}
        label={t('editor_form.scale')}
        value={(clip.text.style.renderScale ?? 1) * 100}
        edit={(percent) =>
          editOf((project) =>
            setTextStyle(project, clip.id, { style: { renderScale: percent / 100 } }),
          )
        }
      />
    )
  }
  // Without opened media there is no size to take a percentage of, so the scale fields are left
  // out altogether.
  const natural = naturalClipSize(clip, selected.media)
  if (!natural) return null
  const { transform } = clip

  const scaleField = (side: 'width' | 'height', label: string) => (
    <NumberField
      {...field}
      label={label}
      value={(transform[side] / natural[side]) * 100}
      edit={(percent) => {
        // The natural size counts only the part left by the crop. If that is 960 wide, entering
        // 50% gives a length of 480.
        const length = (natural[side] * percent) / 100
        // Linked, a 960 by 540 box set to 480 wide gets the factor 0.5 and becomes 480 by 270.
        // Unlinked, the factor is 1 and the other side stays. A side of 0 also gives 1, which
        // avoids dividing by zero.
        const factor = isLinked && transform[side] > 0 ? length / transform[side] : 1
        const size = { width: transform.width * factor, height: transform.height * factor }
        // The edited side is written last and overrides the scaled size, so it gets the entered
        // length even when the factor is 1.
        return editOf((project) => placePart(project, part, { ...size, [side]: length }))
      }}
    />
  )

  return (
    <FieldGroup title={t('editor_form.scale')}>
      <div className="grid grid-cols-[1fr_auto_1fr] items-end gap-2">
        {scaleField('width', t('x'))}
        <IconButton
          size="sm"
          variant="ghost"
          intent={isLinked ? 'main' : 'neutral'}
          className="size-8 min-w-8 rounded-large"
          disabled={disabled}
          aria-label={t(`editor_form.${isLinked ? 'unlink_scales' : 'link_scales'}`)}
          onClick={() => onLink(!isLinked)}
        >
          {isLinked ? <LinkIcon /> : <UnlinkIcon />}
        </IconButton>
        {scaleField('height', t('y'))}
      </div>
    </FieldGroup>
  )
}

/**
 * Opacity and blend are written by clip id alone, so they apply to the clip even when a cell is
 * selected. The stroke goes through framePart and follows the selected part. A missing opacity
 * shows as 100 and a missing blend as normal.
 */
function LookFields({ host, clip, part, disabled, selected }: TransformFormProps) {
  const { t } = useTranslation('native-editor')
  // The weight slider appears only when a stroke already exists. It changes the width and copies
  // the stroke's other fields along.
  const stroke = isFramedClip(clip) ? clip.stroke : undefined
  // Without a stored wrap width, the slider starts from the measured box with the render scale
  // divided out: a box 600 wide at scale 2 shows 300. The stored width is thus counted before
  // scaling.
  const style = clip.kind === 'text' ? clip.text.style : undefined
  const field = { host, disabled }
  return (
    <>
      <SliderField
        {...field}
        label={t('editor_form.opacity')}
        value={Math.round((clip.opacity ?? 1) * 100)}
        edit={(percent) => editOf((project) => setClipOpacity(project, clip.id, percent / 100))}
      />
      {stroke && (
        <SliderField
          {...field}
          label={t('editor_form.stroke_weight')}
          max={50}
          value={stroke.width}
          edit={(width) =>
            editOf((project) => framePart(project, part, { stroke: { ...stroke, width } }))
          }
        />
      )}
      <FormField disabled={disabled}>
        <FieldLabel className="text-caption text-on-surface-muted">
          {t('editor_form.blend_mode')}
        </FieldLabel>
        <Select
          className="h-8 rounded-large px-2.5"
          items={BLEND_MODES.map((value) => ({ value, label: t(`editor_form.blend.${value}`) }))}
          value={clip.blend ?? 'normal'}
          onChange={(blend) =>
            host.run(() => host.apply(editOf((project) => setClipBlend(project, clip.id, blend))))
          }
        />
      </FormField>
      {style && (
        <SliderField
          {...field}
          label={t('editor_form.wrap_width')}
          min={1}
          max={host.project.display.width}
          value={style.wrap?.width ?? selected.boxes[0]!.box.width / (style.renderScale ?? 1)}
          edit={(width) =>
            editOf((project) => setTextStyle(project, clip.id, { style: { wrap: { width } } }))
          }
        />
      )}
    </>
  )
}
