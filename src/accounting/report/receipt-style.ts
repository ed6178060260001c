/** Where the columns are too narrow for a sum, on a roll as on a small phone, every line becomes a block of its own. */
export const receiptStyle = `
* { box-sizing: border-box; }
body { margin: 0; padding: 16px; background: #eef1f5; color: #111; font: 12px/1.4 ui-monospace, "Roboto Mono", Menlo, monospace; }
main { max-width: 340px; margin: 0 auto; padding: 16px; border: 1px solid #c9d0da; background: #fff; overflow-wrap: anywhere; }
button { display: block; min-height: 44px; margin: 0 0 12px auto; padding: 8px 16px; border: 1px solid #77839a; border-radius: 22px; background: #fff; color: inherit; font: inherit; }
h1 { margin: 0 0 8px; font-size: 15px; text-align: center; text-transform: uppercase; }
p { margin: 0 0 8px; text-align: center; }
.notice { padding: 6px; border: 1px solid #111; font-weight: bold; }
dl { margin: 0 0 12px; }
dl div { display: flex; justify-content: space-between; gap: 0 12px; padding: 4px 0; border-bottom: 1px dashed #999; }
dt { flex-shrink: 0; }
dd { margin: 0; text-align: right; white-space: pre-line; }
table { width: 100%; margin-bottom: 12px; border-collapse: collapse; table-layout: fixed; }
caption { position: absolute; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%); }
th, td { padding: 4px 0 4px 3px; font-size: 10px; border-bottom: 1px dashed #999; text-align: right; vertical-align: top; }
th { width: 21%; }
th:first-child { width: 43%; }
th:nth-child(2) { width: 15%; }
th:first-child, td:first-child { padding-left: 0; font-size: 12px; text-align: left; }
.totals div { border: 0; }
.totals .total { margin-top: 4px; padding-top: 8px; border-top: 3px double #111; font-size: 16px; font-weight: bold; }
footer { text-align: center; }
@media (max-width: 370px) {
  body { padding: 0; }
  dl div { flex-wrap: wrap; }
  dd { margin-left: auto; }
  dl div, tr { break-inside: avoid; }
  thead { position: absolute; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%); }
  tr { display: flex; flex-wrap: wrap; gap: 0 8px; padding: 6px 0; border-bottom: 1px dashed #999; }
  td { padding: 0; border: 0; font-size: 12px; text-align: left; }
  td:first-child { flex-basis: 100%; font-weight: bold; }
  td:last-child { margin-left: auto; text-align: right; }
  td[data-label]::before { display: block; font-size: 10px; content: attr(data-label); }
}
@media print {
  body { padding: 0; background: #fff; }
  main { max-width: none; padding: 0; border: 0; }
  .screen-only { display: none; }
}
`;
