"""The outside of the smoke tests: services, accounts, processes and verdicts."""
