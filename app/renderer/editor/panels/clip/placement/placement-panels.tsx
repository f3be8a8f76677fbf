/*
 * Holds the two side panels for placing what is selected. The crop panel needs a single framed
 * clip and puts the crop frame above the position form, while the position panel picks its form by
 * the kind of selection.
 */
import { isFramedClip } from '@kavrix/editor-document'
import { useTranslation } from 'react-i18next'

import { type SidePanelProps, singleSelectedItem } from '../../../host/index.ts'
import { PanelHeader } from '../../../parts/index.ts'
import { PanelBody, PanelFrame, PanelSection } from '../../parts/index.ts'
import { CropZoomFrame } from './crop-zoom-frame.tsx'
import { PlacementForm } from './placement-form.tsx'
import { PositionSizeForm } from './position-size-form.tsx'

export function CropPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  // Without a single framed clip the panel keeps its header and leaves the body out. A locked
  // layer disables the crop frame.
  const selected = singleSelectedItem(host)
  return (
    <PanelFrame>
      <PanelHeader title={t('forms.crop.title')} onClose={onClose} />
      {selected && isFramedClip(selected.item) && (
        <PanelBody>
          <CropZoomFrame
            host={host}
            clip={selected.item}
            cell={host.selection.kind === 'items' ? host.selection.cell : undefined}
            disabled={selected.layer.locked === true}
          />
          <hr className="border-outline" />
          <PanelSection title={t('forms.labels.position')}>
            <PositionSizeForm host={host} />
          </PanelSection>
        </PanelBody>
      )}
    </PanelFrame>
  )
}

export function PositionPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  // Any selection but a caption gets PositionSizeForm, which renders nothing when it finds no
  // boxes. Switching between the two forms remounts them, so their local state starts afresh.
  const Form = host.selection.kind === 'caption' ? PlacementForm : PositionSizeForm
  return (
    <PanelFrame>
      <PanelHeader title={t('forms.labels.position')} onClose={onClose} />
      <PanelBody>
        <Form host={host} />
      </PanelBody>
    </PanelFrame>
  )
}
