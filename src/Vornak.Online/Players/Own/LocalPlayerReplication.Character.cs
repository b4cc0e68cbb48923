using Vornak.Menu;

namespace Vornak.Online;

public partial class LocalPlayerReplication
{
    const string Clone = "(Clone)";

    /// <summary>The template that a body was made from; the chosen one for a body that has none.</summary>
    internal static string ResolveCharacterPrefab(BodyScript body)
    {
        string path = $"Enemies/{body.Transform.Root.Owner.Name.Replace(Clone, "").Trim()}";
        return NetworkAvatarReplication.CharacterTemplate(path) != null ? path : CharacterPrefab;
    }

    /// <summary>Between two levels all see the menu, which would choose its own species again. Whoever has swapped in the lobby keeps his.</summary>
    static void AttachMenu() => MenuHooks.Started.Attach(HookPlace.Rules,
        start: static (ref _, _, ref chosen) =>
        {
            if (MultiplayerSession.IsInLobby) chosen = CharacterPrefab;
            return true;
        },
        end: static (ref call, _, ref chosen) =>
        {
            if (chosen is not string prefab || call.Menu.characters.FindIndex(character => character.prefabPath == prefab) is not (>= 0 and int index)) return;
            Settings.SetText("charPrefab", prefab);
            call.Menu.charIndex = index;
            call.Menu.UpdateCharacter();
        });
}
