/*
 * Edits the position, size and rotation of one or more selected items as a single box. The boxes
 * come from useSelectedItemsAtPlayhead, and each field turns its new value into a move, scale or
 * turn relative to the value shown. Locked items are left out of the edits.
 */
import { LockIcon, LockOpenIcon } from 'lucide-react'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { IconButton } from '../../../../design-system/index.ts'
import { unionBounds } from '../../../canvas/geometry/index.ts'
import { type EditorHost, selectedIdsOf } from '../../../host/index.ts'
import { NumberField } from '../../../inspector/index.ts'
import { degreesOf, moveBoxes, radiansOf, scaleAndTurn, stretchBox } from './box-changes.ts'
import { useSelectedItemsAtPlayhead } from './selected-boxes.ts'

const SMALLEST_GROUP_PIXELS = 20

export function PositionSizeForm({ host }: { host: EditorHost }) {
  const { t } = useTranslation('editor')
  // Applies only to a single item that is not a group. For anything else the lock button is hidden
  // and both sides scale together.
  const [isRatioLocked, setRatioLocked] = useState(true)
  // Several items have no angle in common, so the field counts from the last one entered.
  const [lastTurn, setLastTurn] = useState<{ ids: string; degrees: number }>()
  const selected = useSelectedItemsAtPlayhead(host)
  const { boxes } = selected
  if (boxes.length === 0) return null

  // The ticks and media travel along with the remaining boxes, because scaleAndTurn and stretchBox
  // take the whole selection.
  const unlocked = { ...selected, boxes: boxes.filter(({ locked }) => !locked) }
  const disabled = unlocked.boxes.length === 0
  const only = boxes.length === 1 ? boxes[0] : undefined
  // Several items are measured by the bounds around the unlocked ones, which are the ones that
  // will move. If all are locked, their own bounds are shown in disabled fields, so the union
  // never gets an empty list.
  const box = only?.box ?? unionBounds((disabled ? boxes : unlocked.boxes).map(({ box }) => box))
  // With the sides tied, changing a width of 400 to 600 scales the whole box by 1.5. Only a lone
  // ordinary item with the ratio unlocked is stretched on one side.
  const isGroupLike = !only || only.item.kind === 'group'
  const ids = selectedIdsOf(host).join()
  // With several items, entering 30 and then 45 turns them by a further 15 degrees. The stored ids
  // tie the last angle to its selection, so a different selection counts from 0.
  const degrees = only ? degreesOf(box.rotation) : lastTurn?.ids === ids ? lastTurn.degrees : 0
  // Zero means the middle of the display. At a display width of 1920, a box.x of 1200 shows as
  // 240, and entering 300 moves the boxes by 60.
  const x = box.x - host.project.display.width / 2
  const y = box.y - host.project.display.height / 2
  const field = { host, disabled, unit: 'px' }

  return (
    <div className="grid grid-cols-3 gap-x-2 gap-y-3">
      {(['width', 'height'] as const).map((side) => (
        <NumberField
          key={side}
          {...field}
          label={t(`forms.position.${side}`)}
          value={box[side]}
          isValid={(length) => (isGroupLike ? length >= SMALLEST_GROUP_PIXELS : length > 0)}
          edit={(length) =>
            isRatioLocked || isGroupLike
              ? scaleAndTurn(unlocked, box, length / box[side], 0)
              : stretchBox(unlocked, side, length)
          }
        />
      ))}
      <div className="flex flex-col gap-1">
        {!isGroupLike && (
          <>
            <span className="truncate text-caption font-medium text-on-surface-muted">
              {t('forms.position.ratio')}
            </span>
            <IconButton
              size="sm"
              className="h-8 w-full rounded-large"
              disabled={disabled}
              aria-pressed={isRatioLocked}
              aria-label={t(`forms.position.${isRatioLocked ? 'unlock_ratio' : 'lock_ratio'}`)}
              onClick={() => setRatioLocked(!isRatioLocked)}
            >
              {isRatioLocked ? <LockIcon /> : <LockOpenIcon />}
            </IconButton>
          </>
        )}
      </div>
      <NumberField
        {...field}
        label={t('forms.position.x')}
        value={x}
        edit={(value) => moveBoxes(unlocked.boxes, value - x, 0)}
      />
      <NumberField
        {...field}
        label={t('forms.position.y')}
        value={y}
        edit={(value) => moveBoxes(unlocked.boxes, 0, value - y)}
      />
      <NumberField
        {...field}
        unit="°"
        label={t('forms.position.rotate')}
        value={degrees}
        edit={(value) => scaleAndTurn(unlocked, box, 1, radiansOf(value - degrees))}
        onApplied={(value) => setLastTurn({ ids, degrees: value })}
      />
    </div>
  )
}
