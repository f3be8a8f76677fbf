import type { EditorDocument } from '@kavrix/editor-document'
import { useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'

import { cn, useIsBelowDesktop } from '../../design-system/index.ts'
import type { Project } from '../../foundation/api/index.ts'
import { useClipsStudio } from '../studio/index.ts'
import { BrollPanel } from './b-roll/b-roll-panel.tsx'
import { SentenceFooter } from './list/sentence-footer.tsx'
import { SentenceHeader, wordTapHintSeen } from './list/sentence-header.tsx'
import { SentenceList, type WordTarget } from './list/sentence-list.tsx'
import type { RowActions } from './list/sentence-row.tsx'
import { useSentenceShortcuts } from './list/use-sentence-shortcuts.ts'
import { WordActions } from './list/word-actions.tsx'
import { isPauseBlock, type SentenceBlock } from './sentences/sentence-blocks.ts'
import type { SentenceModel } from './sentences/sentence-model.ts'
import { type SentenceEditor, useSentenceEditor } from './use-sentence-editor.ts'

type TrimPanelProps = { project: Project; document: EditorDocument; model: SentenceModel }

export function TrimPanel(props: TrimPanelProps) {
  const { t } = useTranslation('collection_v2')
  if (props.model.words.length > 0) return <SentencePanel {...props} />
  return <p className="px-4 py-2 text-body-2 text-on-surface-muted">{t('trim.no_transcript')}</p>
}

function SentencePanel({ project, document, model }: TrimPanelProps) {
  const { t } = useTranslation('collection_v2')
  const isNarrow = useIsBelowDesktop()
  const editor = useSentenceEditor(project, document, model, isNarrow ? 'kept' : 'all')
  const panel = useRef<HTMLDivElement>(null)
  const [menu, setMenu] = useState<WordTarget | null>(null)
  const [fixing, setFixing] = useState<WordTarget | null>(null)
  const [brollBlockId, setBrollBlockId] = useState<string | null>(null)
  const [reveal, setReveal] = useState<{ blockId: string } | null>(null)
  const blockOf = (blockId?: string | null) => editor.rows.blocks.find(({ id }) => id === blockId)
  const menuBlock = blockOf(menu?.blockId)
  const brollBlock = blockOf(brollBlockId)
  if (brollBlockId && !brollBlock) setBrollBlockId(null)

  function goTo(block: SentenceBlock): void {
    editor.focus(block)
    setMenu(null)
    setBrollBlockId(null)
    setReveal({ blockId: block.id })
  }

  const actionsRef = useRowActions({
    focus(block, word) {
      editor.play(block, word)
      setMenu(word && { blockId: block.id, word })
      if (word) wordTapHintSeen.set(true)
    },
    toggle: editor.toggle,
    openBroll(block) {
      editor.focus(block)
      setBrollBlockId(block.id)
    },
    fixWord(text) {
      if (fixing && text !== null) model.fix(fixing.word, text)
      setFixing(null)
    },
  })
  useBrollRequests(editor, setBrollBlockId)
  useSentenceShortcuts({ editor, panel, isEnabled: !brollBlock, onStep: goTo })

  return (
    <div ref={panel} className="relative h-full min-h-0 flex-1">
      {/* Invisible, not removed, under the B-roll panel: the list keeps its place and its measures. */}
      <div
        inert={!!brollBlock}
        className={cn('absolute inset-0 flex flex-col', brollBlock && 'invisible')}
      >
        <SentenceHeader editor={editor} scope={model.scope} isNarrow={isNarrow} />
        <SentenceList
          label={t('sentences.title')}
          editor={editor}
          model={model}
          menu={menu}
          fixing={fixing}
          scrollKey={`${project.projectId}:${editor.filter}`}
          reveal={reveal}
          actionsRef={actionsRef}
        />
        <SentenceFooter
          summary={editor.summary}
          isNarrow={isNarrow}
          onOpenTimeline={model.openTimeline}
        />
      </div>
      {menu && menuBlock && (
        <WordActions
          block={menuBlock}
          word={menu.word}
          rows={editor.rows}
          canFix={model.fixableTextOf(menu.word) !== null}
          canRegroup={editor.filter === 'all'}
          onFix={() => setFixing(menu)}
          onClose={() => setMenu(null)}
        />
      )}
      {brollBlock && (
        <BrollPanel
          block={brollBlock}
          timecode={model.timecodeOf(brollBlock.start)}
          brolls={editor.brolls}
          onBack={() => goTo(brollBlock)}
        />
      )}
    </div>
  )
}

function useRowActions(actions: RowActions) {
  const holder = useRef(actions)
  useLayoutEffect(() => {
    holder.current = actions
  })
  return holder
}

/** Selecting a B-roll on the canvas asks for the panel of its sentence. */
function useBrollRequests({ rows, brolls }: SentenceEditor, open: (blockId: string) => void): void {
  const studio = useClipsStudio()
  const request = studio?.brollRequest
  const take = useEffectEvent((clipId: string) => {
    const block = rows.blocks.find(
      (each) => !isPauseBlock(each) && brolls.brollIn(each)?.clipId === clipId,
    )
    if (block) open(block.id)
    studio?.clearBrollRequest()
  })
  useEffect(() => {
    if (request) take(request.clipId)
  }, [request])
}
