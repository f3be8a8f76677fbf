/*
 * Offers one button for bringing in media from the computer. Depending on what the host provides,
 * it is a file button within the page or one that starts the host's own picker.
 */
import { MonitorUpIcon, UploadIcon } from 'lucide-react'
import { useTranslation } from 'react-i18next'

import { Button, FilePickButton } from '../../../design-system/index.ts'
import type { EditorHost } from '../../host/index.ts'

type ImportFromComputerButtonProps = { host: EditorHost; mayAdd: () => boolean }

export function ImportFromComputerButton({ host, mayAdd }: ImportFromComputerButtonProps) {
  const { t } = useTranslation()
  const { computerFiles } = host.media.uploads
  // This branch passes on neither host nor mayAdd, so the picked files are received and checked
  // outside this component.
  if (computerFiles.kind === 'unavailable') {
    return (
      <FilePickButton size="sm">
        <UploadIcon aria-hidden />
        {t('editor:media_sidebar.import_media')}
      </FilePickButton>
    )
  }
  // The pick starts on click, after mayAdd has been asked at that moment; a false answer means
  // that no picker opens.
  const pick = () => computerFiles.pick(['video', 'image', 'gif', 'audio'])
  return (
    <Button variant="tinted" intent="basic" size="sm" onClick={() => mayAdd() && host.run(pick)}>
      <MonitorUpIcon aria-hidden />
      {t('native-editor:add_from_computer')}
    </Button>
  )
}
