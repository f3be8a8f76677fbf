/*
 * Puts together what can be chosen for one clip: its sentences, length, shapes, and what comes
 * behind it. Each choice is turned into a whole new brief by a helper and handed to onChange; the
 * brief passed in is not changed and no state is kept here. The first version stands for the clip
 * in all controls, and further versions count only by their shapes. A finished clip that stays
 * shows just the order of its parts.
 */
import { useTranslation } from 'react-i18next'

import {
  type AgentBrief,
  type Aspect,
  type Conversation,
  type Versions,
} from '../../../foundation/api/index.ts'
import { joinableTo, withClipBehind } from './chosen-behind.ts'
import { withSentences, withSentenceToggled } from './chosen-sentences.ts'
import { withShapesChosen } from './chosen-shapes.ts'
import { ClipBehind } from './clip-behind.tsx'
import { ClipLength } from './clip-length.tsx'
import { ClipSentences } from './clip-sentences.tsx'
import { JoinedOrder } from './joined-order.tsx'
import { FurtherShapes, ShapeChoice } from './shape-choice.tsx'
import type { FilmNames } from './use-film-names.ts'

type ClipFootProps = {
  /** What is made of the clip: more than one where it comes in several shapes */
  versions: Versions
  /**
   * The plan as it was before any choice, which the helpers need to bring back what was there;
   * brief is the plan as it stands now.
   */
  original: AgentBrief
  brief: AgentBrief
  projects: NonNullable<Conversation['projects']>
  filmNames: FilmNames
  /** One that is out keeps its room. */
  isPicked?: boolean
  /**
   * This and hasHint are not used here but passed on to ClipSentences.
   */
  isOpenAtFirst?: boolean
  hasHint?: boolean
  onChange: (brief: AgentBrief) => void
}

/** What is chosen of a clip; of a finished one that stays, only what it is put together of */
export function ClipFoot({ isKept, ...own }: ClipFootProps & { isKept?: boolean }) {
  // Takes isKept out, so that MadeClip doesn't pass it on with the rest.
  const { original, brief, onChange } = own
  return (
    <>
      {!isKept && <MadeClip {...own} />}
      <JoinedOrder clip={own.versions[0]} {...{ original, brief, onChange }} />
    </>
  )
}

/** What a clip says that a plan makes, and in which shapes */
function MadeClip({
  versions,
  original,
  brief,
  projects,
  filmNames,
  isPicked = true,
  onChange,
  ...sentences
}: ClipFootProps) {
  const { t } = useTranslation('assistant', { keyPrefix: 'brief.clips' })
  // There is at least one version, so clip is always set; others is empty where the clip comes in
  // one shape.
  const [clip, ...others] = versions
  const further = others.map(({ aspect }) => aspect)
  // Gives a handler only where the change is possible, and undefined otherwise. That is how a
  // control learns before a click that, for instance, one more shape would exceed the most
  // outputs.
  const changeTo = (next?: AgentBrief) => next && (() => onChange(next))
  // Expects all shapes that the clip shall have, the leading one first, not just the one that is
  // added.
  const inShapes = (shapes: Aspect[]) =>
    changeTo(withShapesChosen(brief, versions, shapes, original, projects))
  // A finished clip counts only if its project is known and the plan lists it. The comparison with
  // true covers a brief without clips.
  const isThere = (id: string): boolean =>
    projects[id] !== undefined && brief.clips?.some(({ projectId }) => projectId === id) === true
  // Sentences and further shapes receive the handler itself, or undefined; length and main shape
  // call it at once, and nothing happens where there is none. For a clip in 9:16 and 16:9,
  // choosing 1:1 as the main shape asks for 1:1 and 16:9, while the choice of further shapes keeps
  // 9:16 in front. Only a clip with a story can get another one behind it.
  return (
    <ClipSentences
      clip={clip}
      onToggle={(place) => changeTo(withSentenceToggled(brief, clip, place))}
      behind={
        clip.story && (
          <ClipBehind
            title={clip.title}
            filmNames={filmNames}
            joinable={joinableTo(brief, clip, isThere)}
            isHidden={!isPicked}
            onChoose={(next) => onChange(withClipBehind(brief, clip, next, original))}
          />
        )
      }
      details={
        isPicked && (
          <div className="flex items-center gap-x-3 text-caption text-on-surface-muted">
            <span aria-hidden>{t('further')}</span>
            <FurtherShapes
              shape={clip.aspect}
              further={further}
              onChoose={(shapes) => inShapes([clip.aspect, ...shapes])}
            />
          </div>
        )
      }
      {...sentences}
    >
      <ClipLength
        clip={clip}
        isHidden={!isPicked}
        onChoose={(places) => changeTo(withSentences(brief, clip, places))?.()}
      />
      <ShapeChoice
        shape={clip.aspect}
        further={further}
        isHidden={!isPicked}
        onChoose={(shape) => inShapes([shape, ...further])?.()}
      />
    </ClipSentences>
  )
}
