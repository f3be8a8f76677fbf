/*
 * Decides whether a source can be reframed, and opens the panel with the loaded project and
 * document if it can. Without a playable address it shows nothing.
 */
import { useTranslation } from 'react-i18next'

import type { MediaRecord } from '../../foundation/api/index.ts'
import { ProjectGate } from '../project-gate.tsx'
import { playableSourceUrl } from '../studio/index.ts'
import { ReframePanel } from './reframe-panel.tsx'

const USUAL_ASPECT = 16 / 9

export function FramingToolScreen({ projectId, media }: { projectId: string; media: MediaRecord }) {
  const { t } = useTranslation('collection_v2')
  const url = playableSourceUrl(media)
  if (!url) return null
  const { mediaId, width, height } = media
  // A missing or zero size counts as 16:9, about 1.78, so such a source still gets the tool.
  const aspect = width && height ? width / height : USUAL_ASPECT
  // A square source gives exactly 1 and is refused too.
  if (aspect <= 1) {
    return <p className="p-4 text-body-2 text-on-surface-muted">{t('clips_studio.cant_reframe')}</p>
  }
  return (
    <ProjectGate projectId={projectId}>
      {(project, document) => (
        <ReframePanel project={project} document={document} source={{ mediaId, url, aspect }} />
      )}
    </ProjectGate>
  )
}
