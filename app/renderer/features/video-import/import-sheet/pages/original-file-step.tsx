/*
 * Asks for the original file of a video and compares the file's length with the expected one
 * before passing it on. A chosen file goes through check, which either calls onFile or stores a
 * mismatch. The mismatch shows a warning with both lengths, and the person can then upload that
 * file anyway or choose another.
 */
import { UploadIcon } from 'lucide-react'
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { AlertBanner, Button, formatDurationText } from '../../../../design-system/index.ts'
import { HiddenFileInput, probeDurationMsOrNull, RESOURCE_ACCEPT } from '../../../uploads/index.ts'
import { youtubeStudioEditUrl } from '../../links/index.ts'
import { ExternalLinkButton } from '../../pieces/external-link-button.tsx'
import { VideoPicture } from '../../pieces/video-picture.tsx'
import type { ImportVideo } from '../../server-import/index.ts'

/**
 * Allowed in both directions, with the limit itself included. For a video of 600,000 ms a file of
 * 630,000 ms passes, and one of 631,000 ms is held back.
 */
const DURATION_TOLERANCE_MS = 30_000

const durationTextOf = (ms: number | null): string => formatDurationText((ms ?? 0) / 1000)

/** Holds back a file whose length says that it is another video. One that cannot be probed passes. */
function useOriginalFileCheck(expectedMs: number | null, onFile: (file: File) => void) {
  // Keeps the file next to its length, so that "upload anyway" can hand over the same file without
  // asking for it again.
  const [mismatch, setMismatch] = useState<{ file: File; durationMs: number } | null>(null)
  const [isChecking, setChecking] = useState(false)

  async function check(file: File): Promise<void> {
    // Cleared before the probe, so the warning about the previous file is gone while the next one
    // is being checked.
    setMismatch(null)
    // Without an expected length there is nothing to compare, so the file passes at once and is
    // not probed.
    if (expectedMs === null) return onFile(file)
    setChecking(true)
    const durationMs = await probeDurationMsOrNull(file)
    setChecking(false)
    // The first test lets a length of null or 0 through to onFile. Taken as a real length, 0 would
    // count as a mismatch for any video longer than the tolerance.
    if (durationMs && Math.abs(durationMs - expectedMs) > DURATION_TOLERANCE_MS)
      setMismatch({ file, durationMs })
    else onFile(file)
  }

  return { mismatch, isChecking, check }
}

/**
 * The parts depend on what is known of the video: no title means no card, and no youtubeId means
 * no Studio link. Choosing a file works in each case.
 */
export function OriginalFileStep({
  video,
  onFile,
}: {
  video: ImportVideo
  onFile: (file: File) => void
}) {
  const { t } = useTranslation('workspace', { keyPrefix: 'import_sheet.original' })
  const { mismatch, isChecking, check } = useOriginalFileCheck(video.durationMs, onFile)
  const input = useRef<HTMLInputElement>(null)
  // The file input is hidden, so the visible button opens the file chooser by clicking it through
  // the ref.
  const choose = () => input.current?.click()
  return (
    <div className="flex flex-col gap-4">
      {video.title && (
        <div className="flex items-center gap-4 rounded-panel border border-outline p-2.5">
          <VideoPicture url={video.thumbnailUrl} className="w-40 shrink-0 rounded-field" />
          <div className="min-w-0">
            <p className="line-clamp-2 text-body-2 font-semibold wrap-anywhere">{video.title}</p>
            {video.durationMs !== null && (
              <p className="mt-0.5 text-caption text-on-surface-muted tabular-nums">
                {durationTextOf(video.durationMs)}
              </p>
            )}
          </div>
        </div>
      )}
      {mismatch && (
        <AlertBanner intent="alert">
          {t('duration_mismatch', {
            file: durationTextOf(mismatch.durationMs),
            picked: durationTextOf(video.durationMs),
          })}
        </AlertBanner>
      )}
      <HiddenFileInput
        ref={input}
        accept={RESOURCE_ACCEPT}
        onFiles={([file]) => void check(file)}
      />
      <div className="flex flex-wrap gap-2">
        <div className="flex-1">
          {video.youtubeId && (
            <ExternalLinkButton href={youtubeStudioEditUrl(video.youtubeId)}>
              {t('studio')}
            </ExternalLinkButton>
          )}
        </div>
        {mismatch && (
          <Button size="sm" variant="ghost" intent="neutral" onClick={() => onFile(mismatch.file)}>
            {t('upload_anyway')}
          </Button>
        )}
        <Button size="sm" isLoading={isChecking} onClick={choose}>
          {!mismatch && <UploadIcon aria-hidden />}
          {t(mismatch ? 'choose_another' : 'choose_file')}
        </Button>
      </div>
    </div>
  )
}
