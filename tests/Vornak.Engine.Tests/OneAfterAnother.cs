// The engine is static, as a game has one world.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
