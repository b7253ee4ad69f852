interface LogoProps {
  width?: number
  /** The colour of the lines. */
  ink?: string
  /** The colour of the filled block. */
  rust?: string
  className?: string
}

/** The product's sign: the title block of a drawing. */
export function Mark({ width = 16, ink = 'currentColor', rust = 'var(--blue)', className }: LogoProps) {
  return (
    <svg
      className={className}
      width={width}
      height={Math.round((width * 11) / 16)}
      viewBox="0 0 16 11"
      shapeRendering="crispEdges"
      aria-hidden
    >
      <path d="M1.5 .5h13v10h-13zM1.5 4.5h13M6.5 4.5v6M10.5 4.5v6" fill="none" stroke={ink} />
      <path d="M11 5h3v5h-3z" fill={rust} />
    </svg>
  )
}
