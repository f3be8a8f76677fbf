/*
 * Offers earlier projects as slides, closed by one slide for starting without any of them. A click
 * stores the pick for the conversation, and the mark comes back only through selectedId, so the
 * component keeps no selection of its own. Its one piece of state is the hovered poster: entering
 * a picture records its address and the slide's box, from which an enlarged preview is placed
 * until the pointer leaves or the row scrolls.
 */
import { PlusIcon, VideoIcon } from 'lucide-react'
import { useState } from 'react'
import { createPortal } from 'react-dom'
import { useTranslation } from 'react-i18next'

import { type PriorProject, priorRefOf, setPriorProjectPick } from '../../brief/prior/index.ts'
import { Slide, SlideRow } from './slide-row.tsx'

const PICTURE =
  'grid aspect-9/16 w-18 place-items-center rounded-large bg-wash/8 object-cover text-on-surface-muted [&_svg]:size-5'
/**
 * Portrait 9:16 in pixels: 192 wide gives a height of about 341.3.
 */
const PREVIEW = { width: 192, height: (192 * 16) / 9 }
const GAP = 8

/**
 * The box is in viewport coordinates, read once when the pointer enters. Scrolling the row makes
 * it stale, which is why onScroll hides the preview.
 */
type Hovered = { url: string; box: DOMRect }

function PosterHoverPreview({ url, box }: Hovered) {
  // Centred on the slide, then held GAP away from both window edges. A box at left 20 and 128 wide
  // gives 20 + (128 - 192) / 2 = -12, which becomes 8.
  const left = Math.max(
    GAP,
    Math.min(box.left + (box.width - PREVIEW.width) / 2, innerWidth - GAP - PREVIEW.width),
  )
  // Above the slide if it fits: a box top of 500 gives about 150.7, while 300 gives about -49.3
  // and sends the preview below, no lower than GAP from the window's bottom.
  const above = box.top - GAP - PREVIEW.height
  const top = above >= GAP ? above : Math.min(box.bottom + GAP, innerHeight - GAP - PREVIEW.height)
  // Drawn in body so that the scrolling row cannot clip it. It ignores the pointer; otherwise it
  // could cover the poster, cause a leave and flicker.
  return createPortal(
    <img
      src={url}
      alt=""
      style={{ ...PREVIEW, left, top }}
      className="pointer-events-none fixed z-tooltip rounded-panel object-cover shadow-large"
    />,
    document.body,
  )
}

type PriorProjectCarouselProps = {
  conversationId: string
  projects: PriorProject[]
  /**
   * Without an id, the closing slide counts as selected.
   */
  selectedId?: string
}

export function PriorProjectCarousel({
  conversationId,
  projects,
  selectedId,
}: PriorProjectCarouselProps) {
  const { t } = useTranslation('assistant')
  const [hovered, setHovered] = useState<Hovered | null>(null)
  const hide = () => setHovered(null)
  return (
    <>
      <p className="mb-3 text-body-2 text-on-surface-muted">{t('brief_questions.prior_hint')}</p>
      <SlideRow
        label={t('brief_questions.prior_title')}
        previousLabel={t('brief_questions.previous_edits')}
        nextLabel={t('brief_questions.next_edits')}
        onScroll={hide}
      >
        {projects.map((project, index) => {
          // The first entry gets the prior_last label, so the order of projects matters. The
          // parent element measured below is the Slide button, since Slide puts its children
          // directly inside it.
          const { projectId, title, posterUrl: url } = project
          return (
            <Slide
              key={projectId}
              name={title || t('result.untitled')}
              detail={index === 0 ? t('brief_questions.prior_last') : null}
              data-testid="brief-prior-slide"
              data-project-id={projectId}
              isSelected={projectId === selectedId}
              onClick={() =>
                setPriorProjectPick(conversationId, { kind: 'picked', prior: priorRefOf(project) })
              }
            >
              {url ? (
                <img
                  src={url}
                  alt=""
                  loading="lazy"
                  className={PICTURE}
                  onPointerEnter={({ currentTarget }) =>
                    setHovered({ url, box: currentTarget.parentElement!.getBoundingClientRect() })
                  }
                  onPointerLeave={hide}
                />
              ) : (
                <span aria-hidden className={PICTURE}>
                  <VideoIcon />
                </span>
              )}
            </Slide>
          )
        })}
        <Slide
          name={t('brief_questions.prior_new')}
          detail={t('brief_questions.prior_new_hint')}
          data-testid="brief-prior-new"
          isSelected={!selectedId}
          onClick={() => setPriorProjectPick(conversationId, { kind: 'none' })}
        >
          <span aria-hidden className={PICTURE}>
            <PlusIcon />
          </span>
        </Slide>
      </SlideRow>
      {hovered && <PosterHoverPreview {...hovered} />}
    </>
  )
}
