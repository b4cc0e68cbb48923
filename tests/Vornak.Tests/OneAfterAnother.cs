// The game is static, as it has one world.
[assembly: CollectionBehavior(DisableTestParallelization = true)]
