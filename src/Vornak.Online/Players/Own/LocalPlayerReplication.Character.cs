using Vornak.Body;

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
}
