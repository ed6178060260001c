const petal = 'M16 14.5C10.5 11 11 5 16 1.5c5 3.5 5.5 9.5 0 13z';

export function BootMark({ className }: { className?: string }) {
  return (
    <svg viewBox="0 0 32 32" fill="currentColor" aria-hidden="true" className={className}>
      {[0, 90, 180, 270].map((turn) => (
        <path key={turn} d={petal} transform={`rotate(${turn} 16 16)`} />
      ))}
      <circle cx="16" cy="16" r="1.5" />
    </svg>
  );
}
