import { useState } from 'react'
import { useTranslation } from 'react-i18next'

import { TabList } from '../../../design-system/index.ts'
import type { SidePanelProps } from '../../host/index.ts'
import { PanelHeader } from '../../parts/index.ts'
import { PanelBody, PanelFrame, PanelSection, ScrollingRow } from '../parts/index.ts'
import { AudioCategoryTile, type AudioMood, audioMoods } from './audio-category-tile.tsx'
import { type AudioKind, CatalogueAudioList } from './catalogue-audio-list.tsx'

export function AudioPanel({ host, onClose }: SidePanelProps) {
  const { t } = useTranslation('editor')
  const [tab, setTab] = useState<AudioKind>('music')
  const [mood, setMood] = useState<AudioMood>()
  const [showsMoods, setShowsMoods] = useState(false)
  const moodTiles = audioMoods.map((each) => (
    <AudioCategoryTile key={each} mood={each} square={showsMoods} onSelect={setMood} />
  ))

  if (mood) {
    const title = t(`audio_sidebar.categories.${mood}`)
    return (
      <PanelFrame key={mood}>
        <PanelHeader title={title} onBack={() => setMood(undefined)} onClose={onClose} />
        <PanelBody>
          <CatalogueAudioList host={host} kind="music" mood={mood} />
        </PanelBody>
      </PanelFrame>
    )
  }
  if (showsMoods) {
    const title = t('audio_sidebar.categories_title', { type: t('audio_sidebar.music') })
    return (
      <PanelFrame key="moods">
        <PanelHeader title={title} onBack={() => setShowsMoods(false)} onClose={onClose} />
        <PanelBody>
          <div className="grid grid-cols-2 gap-2">{moodTiles}</div>
        </PanelBody>
      </PanelFrame>
    )
  }
  const labels = { music: t('audio_sidebar.music'), sfx: t('audio_sidebar.sound_effects') }
  return (
    <PanelFrame>
      <PanelHeader title={t('sidebar.audio')} onClose={onClose} />
      <TabList
        isFullWidth
        className="mx-4"
        ariaLabel={t('sidebar.audio')}
        tabs={[
          { value: 'music', label: labels.music },
          { value: 'sfx', label: labels.sfx },
        ]}
        value={tab}
        onChange={setTab}
      />
      <PanelBody key={tab} role="tabpanel" aria-label={labels[tab]} className="pt-3">
        {tab === 'music' && (
          <PanelSection
            title={t('audio_sidebar.categories_label')}
            seeAll={{ label: t('audio_sidebar.see_all'), onClick: () => setShowsMoods(true) }}
          >
            <ScrollingRow>{moodTiles}</ScrollingRow>
          </PanelSection>
        )}
        <PanelSection
          title={t(tab === 'music' ? 'audio_sidebar.all_music' : 'audio_sidebar.all_sound_effects')}
        >
          <CatalogueAudioList host={host} kind={tab} />
        </PanelSection>
      </PanelBody>
    </PanelFrame>
  )
}
