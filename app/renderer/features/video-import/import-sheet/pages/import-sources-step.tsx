/*
 * Lists the places a video can come from: the networks, a pasted link or a file. Each option only
 * reports the choice through its callback, and the owner of the callbacks decides what follows.
 */
import { LinkIcon, UploadIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { TwitchIcon, YouTubeIcon } from '../../../../design-system/index.ts'
import { SOCIAL_NETWORK_NAMES } from '../../../connections/index.ts'
import type { VideoLinkSource } from '../../links/index.ts'
import { ImportSourceOption } from '../../pieces/import-source-option.tsx'

/**
 * The order here is the order on screen. The const assertion keeps the names as literal types,
 * which lets them be passed on as VideoLinkSource; plain strings would not type-check.
 */
const NETWORKS = [
  ['twitch', TwitchIcon],
  ['youtube', YouTubeIcon],
] as const

type ImportSourcesStepProps = {
  /**
   * Only picks the description, between choosing from the channel and connecting it. A network
   * that is not connected can still be clicked and calls onNetwork just the same.
   */
  isConnected: (network: VideoLinkSource) => boolean
  onNetwork: (network: VideoLinkSource) => void
  onLink: () => void
  onFile: () => void
}

export function ImportSourcesStep({
  isConnected,
  onNetwork,
  onLink,
  onFile,
}: ImportSourcesStepProps) {
  const { t } = useTranslation('workspace')
  return (
    <div className="flex flex-col gap-2">
      {NETWORKS.map(([network, NetworkIcon]) => (
        <ImportSourceOption
          key={network}
          icon={<NetworkIcon />}
          title={SOCIAL_NETWORK_NAMES[network]}
          description={t(
            `import_sheet.sources.${isConnected(network) ? 'pick_from_channel' : 'connect_channel'}`,
          )}
          onClick={() => onNetwork(network)}
        />
      ))}
      <ImportSourceOption
        icon={<LinkIcon />}
        title={t('import_sheet.sources.link')}
        description={t('import_sheet.sources.link_description')}
        onClick={onLink}
      />
      <ImportSourceOption
        icon={<UploadIcon />}
        title={t('home.import.file')}
        description={t('home.import.file_description')}
        onClick={onFile}
      />
    </div>
  )
}
