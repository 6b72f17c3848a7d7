/** A coin with the service's initial. */
export const TokenIcon = () => (
  <svg
    viewBox="0 0 24 24"
    width={14}
    height={14}
    fill="none"
    stroke="currentColor"
    strokeWidth={2}
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
  >
    <circle cx={12} cy={12} r={10} />
    <text
      x={12}
      y={16}
      fill="currentColor"
      stroke="none"
      fontFamily="system-ui, sans-serif"
      fontSize={14}
      fontWeight={300}
      textAnchor="middle"
    >
      V
    </text>
  </svg>
);
