// Ends a process when the one that forked it is gone, even if that was killed: node --import …/endWithParent.mjs
process.once('disconnect', () => process.kill(process.pid, 'SIGTERM'));
process.channel?.unref();
