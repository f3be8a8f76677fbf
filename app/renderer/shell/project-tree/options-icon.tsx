/** Three dots in a single stroke: every row that scrolls into view has to build them. */
export function OptionsIcon() {
  return (
    <svg
      aria-hidden
      viewBox="0 0 24 24"
      stroke="currentColor"
      strokeWidth={4}
      strokeLinecap="round"
      className="size-3.5"
    >
      <path d="M5 12h0M12 12h0M19 12h0" />
    </svg>
  )
}
