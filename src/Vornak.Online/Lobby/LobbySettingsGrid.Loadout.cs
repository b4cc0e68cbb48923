/*
 * Builds the rows for the weapons in three slots and for the reserve ammo of each type. A row
 * keeps all its parts in a single text field of LobbySettings, found by name. An edit reads that
 * text from Own, replaces its own part by way of LobbyWeaponRules or LobbyAmmoRules and stores the
 * whole again, while the delegates in views draw the parts from the settings they are handed.
 */
using System.Reflection;
using Vornak.Engine.Graphics;
using Vornak.Engine.Interface;
using Vornak.Player;

namespace Vornak.Online;

// What players hold and carry when they join and when they come back.
sealed partial class LobbySettingsGrid
{
    const int WeaponSlots = 3, LongestAmount = 6;

    /// <summary>Of a weapon that is not known here. A host may send any text, and laying out a long one takes time.</summary>
    const int LongestName = 30;

    void AddWeapons(string setting, string title, string tip)
    {
        FieldInfo field = FieldOf(setting);
        Transform row = AddRow(setting, tip, title);
        AddTitle(row, title, 215);
        for (int i = 0; i < WeaponSlots; i++)
        {
            int slot = i;
            Button button = LobbyKit.CreateButton(row, "", 19 + 96 * slot, 0, 88, 36);
            Label label = LobbyKit.CreateText(button.Transform, "", 0, 0, 84, 32, 12, tags: false);
            label.Overflow = TextOverflow.Ellipsis;
            Image icon = WeaponPicker.AddPicture(button.Transform, 0, 64, 28);
            ui.Tooltips.Add(button, $"Slot {slot + 1}: click to choose a weapon.");
            // The rule is read again when a weapon is chosen, not kept from the opening, so
            // changes made to other slots in between survive.
            button.Clicked.Add(() => weapons.Open($"{title} // SLOT {slot + 1}", LobbyWeaponRules.SlotValue(Rule(Own), slot),
                chosen => field.SetValue(Own, LobbyWeaponRules.WithSlot(Rule(Own), slot, chosen))));
            hostsOnly.Add(button);
            views.Add(settings =>
            {
                string value = LobbyWeaponRules.SlotValue(Rule(settings), slot);
                icon.Sprite = WeaponPicker.Find(value)?.sprite;
                icon.Owner.Active = icon.Sprite != null;
                // Without a picture the words speak: "Random" for a random rule, otherwise the
                // value itself up to LongestName. Math.Min keeps the cut within shorter values.
                label.Text = icon.Sprite != null ? "" : LobbyWeaponRules.TryParseRandom(value, out _, out _) ? "Random" : value[..Math.Min(value.Length, LongestName)];
            });
        }

        string Rule(LobbySettings settings) => (string?)field.GetValue(settings) ?? LobbyWeaponRules.Default;
    }

    void AddAmmo(string setting, string title, string tip)
    {
        FieldInfo field = FieldOf(setting);
        Transform row = AddRow(setting, tip, title);
        AddTitle(row, title, 170);
        Sprite[] pictures = Resources.Load<Template>("Base/Player")!.GetInChildren<PlayerScript>()!.ammoImages;
        // Runs until GetAmmoType gives a negative type. The place counts the parts of the text,
        // while the type picks the picture, so the two need not agree.
        for (int i = 0; LobbyAmmoRules.GetAmmoType(i) is var type and >= 0; i++)
        {
            int place = i;
            // Places are 88 apart: the first has its icon at -78 and its field at -34, the fourth
            // at 186 and 230.
            Image icon = Box.Make("Ammo icon", row).At(88 * place - 78, 0, 20, 24).Owner.Add<Image>();
            (icon.Sprite, icon.KeepAspect, icon.TakesHits) = (pictures[type], true, false);
            InputField amount = AddField(row, 88 * place - 34, 62, LongestAmount, InputKind.WholeNumber, null);
            (amount.Label!.Box.Size, amount.Label.FontSize) = (new(58, 32), 12 * LobbyKit.TypeScale);
            amount.Changed.Add(text => field.SetValue(Own, LobbyAmmoRules.WithAmount(Rule(Own), place, text)));
            // A part that is missing or blank shows as 0: from "50;;20" come 50, 0, 20 and, for a
            // fourth place, 0.
            views.Add(settings => MultiplayerLobbyUi.ShowIn(amount, Rule(settings).Split(';').ElementAtOrDefault(place)?.Trim() is { Length: > 0 } given ? given : "0"));
        }

        string Rule(LobbySettings settings) => (string?)field.GetValue(settings) ?? "";
    }
}
