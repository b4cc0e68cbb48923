/*
 * The order of the names is the byte in PlayerStatePacket: Unknown is 0, EatenByDune 14.
 */
namespace Vornak.Online;

public enum PlayerDeathCause : byte
{
    Unknown, Fire, Drowning, Suffocation, Fall, Saw, Acid, Restart, SelfKill, Explosion, HotPlate, Observer, Incinerator, Telekinesis, EatenByDune
}
