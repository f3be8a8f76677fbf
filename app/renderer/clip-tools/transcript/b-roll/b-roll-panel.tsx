import { ChevronLeftIcon, UploadIcon } from 'lucide-react'
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'

import { Button, FileDropArea, formatClock, ProgressBar } from '../../../design-system/index.ts'
import { VISUAL_MEDIA_ACCEPT } from '../../../features/uploads/index.ts'
import { blockQuote, type SentenceBlock } from '../sentences/sentence-blocks.ts'
import { BrollThumbnail } from './b-roll-thumbnail.tsx'
import type { BrollPlacements } from './use-b-roll-placement.ts'

const EXTENSIONS = VISUAL_MEDIA_ACCEPT.split(',').filter((one) => one.startsWith('.'))
const BROLL_PICKER_TYPES = { 'image/*': [], 'video/*': EXTENSIONS }

type BrollPanelProps = {
  block: SentenceBlock
  timecode: string
  brolls: BrollPlacements
  onBack: () => void
}

export function BrollPanel({ block, timecode, brolls, onBack }: BrollPanelProps) {
  const { t } = useTranslation('collection_v2')
  const current = brolls.brollIn(block)
  const span = brolls.spanOf(block)
  const upload = brolls.progressIn(block)

  function add([file]: readonly File[]): void {
    const sentence = { start: block.start, end: block.end }
    if (file && span) void brolls.add({ sentence, span }, file, current)
  }

  return (
    <div className="scrollbar-thin scroll-column absolute inset-0 flex flex-col gap-5 pt-1 pb-4">
      <header className="flex flex-col items-start gap-2">
        <Button
          autoFocus
          size="sm"
          variant="ghost"
          intent="neutral"
          title={t('broll.back')}
          className="-ml-2 h-8 gap-1 pr-3 pl-1.5"
          onClick={onBack}
        >
          <ChevronLeftIcon aria-hidden />
          {t('broll.back')}
        </Button>
        <h3 className="text-body-1 font-semibold">
          {t(current ? 'broll.change_title' : 'broll.add_title')}
        </h3>
        <blockquote className="flex w-full items-baseline gap-3 rounded-large bg-wash/5 px-3 py-2.5 text-body-2">
          <span className="text-caption text-on-surface-muted tabular-nums">{timecode}</span>
          <span className="min-w-0 wrap-break-word">{blockQuote(block)}</span>
        </blockquote>
      </header>
      {current && (
        <Section label={t('broll.current_label')}>
          <div className="flex items-center gap-3 rounded-extra-large border border-outline p-2 pr-3">
            <BrollThumbnail
              picture={brolls.pictureOf(current)}
              className="h-32 w-18 shrink-0 rounded-medium object-contain"
            />
            <div className="min-w-0 flex-1">
              <p className="text-body-2 font-semibold">{t('broll.title')}</p>
              <p className="text-caption text-on-surface-muted tabular-nums">
                {formatClock(current.startSecs)} – {formatClock(current.endSecs)}
              </p>
            </div>
            <Button
              size="sm"
              variant="tinted"
              intent="danger"
              onClick={() => brolls.remove(current, span)}
            >
              {t('broll.remove')}
            </Button>
          </div>
        </Section>
      )}
      <Section label={t(current ? 'broll.replace_label' : 'broll.pick_label')}>
        <FileDropArea
          inert={upload !== null}
          title={t('broll.drop_here')}
          accept={BROLL_PICKER_TYPES}
          maxSize={Infinity}
          multiple
          onFileSelect={add}
          onFileReject={brolls.refuseType}
        >
          <div className="flex flex-col items-center gap-2 text-center text-body-2 font-medium tabular-nums">
            <UploadIcon aria-hidden className="size-5 text-on-surface-muted" />
            {!upload && t('broll.upload_tile')}
            {upload &&
              (upload.progress === null
                ? t('broll.uploading')
                : t('broll.uploading_percent', { percent: Math.round(upload.progress * 100) }))}
          </div>
        </FileDropArea>
        {upload && (
          <ProgressBar aria-label={t('broll.uploading')} value={upload.progress} max={1} />
        )}
        <p className="text-caption text-on-surface-muted">{t('broll.hints.mine_images')}</p>
      </Section>
    </div>
  )
}

function Section({ label, children }: { label: string; children: ReactNode }) {
  return (
    <section className="flex flex-col gap-2">
      <h4 className="text-caption-highlight text-on-surface-muted">{label}</h4>
      {children}
    </section>
  )
}
