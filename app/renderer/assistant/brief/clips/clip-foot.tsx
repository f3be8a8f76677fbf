import {
  type AgentBrief,
  type Conversation,
  type ForeseenResult,
  resultKeyOf,
} from '../../../foundation/api/index.ts'
import { joinableTo, withClipBehind } from './chosen-behind.ts'
import { withSentenceToggled } from './chosen-sentences.ts'
import { withShapeChosen } from './chosen-shapes.ts'
import { ClipBehind } from './clip-behind.tsx'
import { ClipSentences } from './clip-sentences.tsx'
import { JoinedOrder } from './joined-order.tsx'
import { ShapeChoice } from './shape-choice.tsx'

type ClipFootProps = {
  /** What is made of the clip: more than one where it comes in several shapes */
  versions: [ForeseenResult, ...ForeseenResult[]]
  original: AgentBrief
  brief: AgentBrief
  projects: NonNullable<Conversation['projects']>
  /** One that is out keeps its room. */
  isPicked?: boolean
  isOpenAtFirst?: boolean
  hasHint?: boolean
  onChange: (brief: AgentBrief) => void
}

/** What is chosen of a clip that a plan makes: what it says, and in which shape */
export function ClipFoot({
  versions,
  original,
  brief,
  projects,
  isPicked = true,
  onChange,
  ...sentences
}: ClipFootProps) {
  const [clip] = versions
  const shapes = versions.map(({ aspect }) => aspect)
  return (
    <>
      <ClipSentences
        clip={clip}
        onToggle={(place) => {
          const said = withSentenceToggled(brief, clip, place)
          return said && (() => onChange(said))
        }}
        behind={
          clip.story && (
            <ClipBehind
              title={clip.title}
              joinable={joinableTo(brief, clip, (id) => projects[id] !== undefined)}
              isHidden={!isPicked}
              onChoose={(next) => onChange(withClipBehind(brief, clip, next, original))}
            />
          )
        }
        {...sentences}
      >
        {versions.map((each) => (
          <ShapeChoice
            key={resultKeyOf(each)}
            shape={each.aspect}
            taken={shapes.filter((shape) => shape !== each.aspect)}
            isHidden={!isPicked}
            onChoose={(shape) => onChange(withShapeChosen(brief, each, shape, original))}
          />
        ))}
      </ClipSentences>
      <JoinedOrder {...{ clip, brief, onChange }} />
    </>
  )
}
