/*
 * Hosts the four background tabs and gives them one shared way to apply a backdrop to the selected
 * clip or to all. A tab calls choose with a backdrop or a loading task, or uses editTo for live
 * edits; both end in applyBackground. Whether all clips are meant is kept in a live value, so
 * edits can read it when they run.
 */
import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, TabList } from '../../../../design-system/index.ts'
import { createLive, useLive } from '../../../../foundation/live-value/index.ts'
import { editOf, type SidePanelProps } from '../../../host/index.ts'
import { ApplyToAllDialog, PanelHeader } from '../../../parts/index.ts'
import { PanelBody, PanelFrame, useCloseWithout } from '../../parts/index.ts'
import type { BackgroundChoice } from './background-choice.ts'
import {
  applyBackground,
  backgroundTarget,
  ownBackdropOf,
  removeBackground,
} from './background-edits.ts'
import { ColourBackgroundsTab } from './colour-tab.tsx'
import { MotionBackgroundsTab } from './motion-tab.tsx'
import { TextureBackgroundsTab } from './textures-tab.tsx'
import { UploadedBackgroundsTab } from './upload-tab.tsx'

const backgroundPanelTabs = ['motion', 'color', 'textures', 'upload'] as const

export function BackgroundPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const [tab, setTab] = useState<(typeof backgroundPanelTabs)[number]>('color')
  // A background may have to load first, and is for all if that is so by then.
  const [forAll] = useState(() => createLive(false))
  // Subscribes the checkbox to the value; the edits below ask forAll directly instead of using
  // this render's copy.
  const isForAll = useLive(forAll)
  // Kept here and not in the colour tab, which unmounts when the tab changes and would forget it.
  const [showsAllColours, setShowsAllColours] = useState(false)
  const clipId = backgroundTarget(host)
  useCloseWithout(clipId, onClose)
  if (clipId === undefined) return null

  // The timeline's backdrop counts as current when the clip has none of its own, so tiles and the
  // remove button react to it as well.
  const own = ownBackdropOf(host.project, clipId)
  const choice: BackgroundChoice = {
    host,
    current: own ?? host.project.timeline.backdrop,
    editTo: (backdrop) => (project) => applyBackground(project, clipId, backdrop, forAll.get()),
    // A task is awaited inside host.run and its result applied afterwards; a plain backdrop goes
    // on without waiting.
    choose: (backdrop) =>
      host.run(async () =>
        host.apply(choice.editTo(typeof backdrop === 'function' ? await backdrop() : backdrop)),
      ),
  }
  const remove = () => host.apply(editOf((project) => removeBackground(project, clipId)))

  // The tab body is keyed by the tab, so each change of tab starts with a fresh one.
  return (
    <PanelFrame>
      <PanelHeader title={t('forms.labels.background')} onClose={onClose} />
      <TabList
        isFullWidth
        className="mx-4 w-auto shrink-0"
        ariaLabel={t('forms.labels.background')}
        tabs={backgroundPanelTabs.map((value) => ({
          value,
          label: t(`background_panel.tabs.${value}`),
        }))}
        value={tab}
        onChange={setTab}
      />
      <PanelBody key={tab} className="pt-4">
        {tab === 'motion' && <MotionBackgroundsTab {...choice} />}
        {tab === 'color' && (
          <ColourBackgroundsTab
            {...choice}
            showsAll={showsAllColours}
            onShowAll={setShowsAllColours}
          />
        )}
        {tab === 'textures' && <TextureBackgroundsTab {...choice} />}
        {tab === 'upload' && <UploadedBackgroundsTab {...choice} />}
      </PanelBody>
      {choice.current && (
        <Button
          variant="tinted"
          intent="basic"
          size="sm"
          className="mx-4 my-3 h-8 rounded-large text-caption"
          onClick={() => host.run(remove)}
        >
          {t('background_panel.remove')}
        </Button>
      )}
      <ApplyToAllDialog
        label={t('background_panel.apply_to_all')}
        description={t('apply_to_all_dialog.title')}
        checked={isForAll}
        onCheckedChange={(isOn) => {
          // Set before the checks, so the choice holds for later backdrops even when there is
          // nothing to spread now.
          forAll.set(isOn)
          // Switching off leaves the project as it is. Without an own backdrop the clip already
          // stands on the shared one or on none.
          if (!isOn || !own) return
          host.run(() => host.apply((project) => applyBackground(project, clipId, own, true)))
        }}
      />
    </PanelFrame>
  )
}
