/** Files that the results of cloud tasks lead to. */
export const sampleFiles: Readonly<Record<string, string>> = {
  "sales.csv": `month,visitors,orders
2026-01,1820,96
2026-02,2140,121
2026-03,2610,158
2026-04,2480,149
2026-05,3120,207
`,
  "report.md": `# Spring report

Orders more than doubled from January to May.

| month | orders |
| --- | ---: |
| January | 96 |
| May | 207 |
`,
};
