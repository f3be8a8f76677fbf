/*
 * Renders an assistant message as formatted text that appears gradually. The hook decides how much
 * of the text is visible, the parser turns that part into blocks, and two drawing functions turn
 * blocks and inline nodes into elements. Parsing is repeated on each render, so memo spares the
 * messages whose props have not changed.
 */
import { Fragment, memo, type ReactNode } from 'react'

import { cn } from '../../design-system/index.ts'
import { AssistantMark } from '../../features/chat-kit/index.ts'
import { type InlineNode, type MessageBlock, parseMessageText } from './message-markup.ts'
import { useRevealedText } from './use-revealed-text.ts'

type MessageTextProps = { text: string; isStreaming?: boolean; hasMark?: boolean }

export const MessageText = memo(function MessageText({
  text,
  isStreaming = false,
  hasMark = true,
}: MessageTextProps) {
  // The visible part can lag behind even after streaming has ended. Until it has caught up it is
  // parsed as streaming, because it may break off inside a marker.
  const shown = useRevealedText(text, isStreaming)
  return (
    <div className="flex gap-3">
      <span className="flex h-7 w-5 shrink-0 items-center">
        {hasMark && <AssistantMark size="md" intent="main" />}
      </span>
      <div
        data-testid="assistant-text"
        data-streaming={isStreaming}
        className="flex min-w-0 flex-1 flex-col gap-3 text-body-1 leading-7 wrap-anywhere select-text"
      >
        {parseMessageText(shown, isStreaming || shown !== text).map(drawBlock)}
      </div>
    </div>
  )
})

/**
 * The position serves as the key: text is appended at the end, so earlier blocks generally keep
 * their places.
 */
function drawBlock(block: MessageBlock, key: number): ReactNode {
  if (block.kind === 'paragraph') {
    return (
      <p key={key}>
        {block.lines.map((line, index) => (
          <Fragment key={index}>
            {index > 0 && <br />}
            {line.map(drawInline)}
          </Fragment>
        ))}
      </p>
    )
  }
  const List = block.isOrdered ? 'ol' : 'ul'
  return (
    <List
      key={key}
      className={cn(
        'space-y-1 pl-6 marker:text-on-surface-muted',
        block.isOrdered ? 'list-decimal' : 'list-disc',
      )}
    >
      {block.items.map((item, index) => (
        <li key={index}>{item.map(drawInline)}</li>
      ))}
    </List>
  )
}

/**
 * Calls itself for nested nodes, whose depth the parser limits.
 */
function drawInline(node: InlineNode, key: number): ReactNode {
  switch (node.kind) {
    case 'text':
      // A plain string needs no key, and React escapes it, so HTML in a message appears as
      // characters.
      return node.text
    case 'code':
      return (
        <code key={key} className="rounded-medium bg-wash/8 px-1.5 py-0.5 font-mono text-body-2">
          {node.text}
        </code>
      )
    case 'strong':
      return (
        <strong key={key} className="font-semibold">
          {node.children.map(drawInline)}
        </strong>
      )
    case 'emphasis':
      return <em key={key}>{node.children.map(drawInline)}</em>
    // The parser makes a link only for http, https and mailto addresses, which is why no check of
    // the scheme is repeated here.
    case 'link':
      return (
        <a
          key={key}
          href={node.href}
          target="_blank"
          rel="noopener noreferrer"
          className="focus-ring rounded-medium text-main underline underline-offset-3"
        >
          {node.children.map(drawInline)}
        </a>
      )
  }
}
