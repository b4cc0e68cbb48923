namespace Vornak.Online;

/// <summary>What death does to a player's place in the sequence of weapons.</summary>
public enum GunGameDeathMode : byte { Reset, Rollback, None }
