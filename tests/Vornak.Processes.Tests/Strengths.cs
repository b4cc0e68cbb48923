using Vornak.Body;
using Vornak.Engine.Physics;
using Vornak.Engine.Scenes;
using Vornak.Weapons;

namespace Vornak.Tests.Processes;

/// <summary>
/// What blows take by themselves. Tests run side by side, and the game's content is made for one thread: whatever they need of it is
/// read here, once.
/// </summary>
static class Strengths
{
    static readonly IReadOnlyList<WeaponPreset> guns = Resources.LoadAll<WeaponPreset>("weapons");
    static readonly BodyScript character = Template.Named(Vornak.Player.PlayerScript.FirstCharacter).GetInChildren<BodyScript>()!;

    public static readonly float Kick = BodyScript.KickDamage * character.Get<RigidBody>()!.Mass * character.kickForce;
    public static readonly float Rocket = Template.Named("Spawnables/Rocket").Get<RocketProjectile>()!.damage;

    public static WeaponPreset Gun(string name) => guns.Single(gun => gun.name == name);
}
