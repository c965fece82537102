/** Counts for a test how long this process is at work, in milliseconds. To wait for a busy machine is no work. */
export function countWork(): () => number {
  const start = process.cpuUsage();
  return () => {
    const { user, system } = process.cpuUsage(start);
    return (user + system) / 1000;
  };
}
