"""The benchmark. Its groups are runs of the smoke-test runner that yield figures."""
