/*
 * Has one weapon value chosen and hands it to the callback given to Open: a weapon's name, the
 * rule for default or none, or a random rule with its pool. Without chance, a press on a weapon
 * chooses it at once; with chance, it only marks the weapon in the pool, and APPLY RANDOM builds
 * the rule. Switches and marks end in Refresh, which sets the buttons and the summary and rebuilds
 * the list, while typing in the search rebuilds the list alone. Choose closes the dialog only once
 * the callback has accepted.
 */
using Vornak.Engine.Interface;

namespace Vornak.Online;

/// <summary>Lets the host choose a weapon for a slot or a stage: a certain one, the character's own, none, or whatever chance draws from a pool.</summary>
sealed class WeaponPicker
{
    const int InALine = 3;

    /// <summary>By the slot in which a body wears them.</summary>
    static readonly string[] categories = ["PISTOLS", "MAIN GUNS", "SNIPERS & SPECIAL"];

    readonly Label title, summary, error;
    readonly InputField search;
    readonly Button random, include, exclude, selected, clear, apply;
    readonly Transform list;
    readonly float lineWidth;

    /// <summary>Takes the choice, or fails with an <see cref="ArgumentException"/> that says why not.</summary>
    Action<string> choose = static _ => { };
    /// <summary>
    /// The value given to Open. While chance is off, the weapon of this name is highlighted.
    /// </summary>
    string current = "";

    /// <summary>Chance decides, among all in the pool or all outside it.</summary>
    bool isRandom, isInclude, showsPoolOnly;
    /// <summary>
    /// Holds names instead of presets, so that a rule can name a weapon which is not there now.
    /// Names are compared without regard to case, and may repeat when they come from a rule.
    /// </summary>
    readonly List<string> pool = [];

    public Dialog Dialog { get; }

    public WeaponPicker(MultiplayerLobbyUi ui)
    {
        Dialog = Dialog.CreateEditor(ui, "SELECT WEAPON", 900, "Close weapon picker", out title);
        Transform panel = Dialog.Panel;
        // A small screen has more room beside the weapons than above and below them.
        search = ui.IsSmall ? CreateSearch(75, 220, 580) : CreateSearch(-25, 267, 770);
        search.Changed.Add(() => ShowWeapons(toTop: true));
        Button stopSearch = LobbyKit.CreateIconButton(panel, "close", 391, search.Get<Box>()!.AnchoredPosition.Y, 38, 38);
        // Goes through the field's Changed handler, which shows the whole list again from its top.
        stopSearch.Clicked.Add(() => search.Text = "");
        ui.Tooltips.Add(stopSearch, "Clear weapon search");

        CreateButton(0, "DEFAULT", -280, 215, 260).Clicked.Add(() => Choose(LobbyWeaponRules.Default));
        CreateButton(1, "NONE", 0, 215, 260).Clicked.Add(() => Choose(LobbyWeaponRules.None));
        // The pool is kept when chance is switched off, so the marks are back when it is switched
        // on again. The view of the pool alone ends, as its switch works only with chance.
        random = CreateSwitch(2, "RANDOM", 280, 215, 260, () => (isRandom, showsPoolOnly) = (!isRandom, false));
        list = ui.IsSmall ? LobbyKit.CreateScrollArea(panel, 100, -25, 630, 430) : LobbyKit.CreateScrollArea(panel, 0, -25, 840, 390);
        lineWidth = ui.IsSmall ? 590 : 800;
        // This and the next switch also turn chance on, so one press leads from a single weapon to
        // a pool.
        include = CreateSwitch(3, "ONLY SELECTED", -278, -250, 264, () => isRandom = isInclude = true);
        exclude = CreateSwitch(4, "EXCEPT SELECTED", 0, -250, 264, () => (isRandom, isInclude) = (true, false));
        selected = CreateSwitch(5, "SELECTED", 278, -250, 264, () => showsPoolOnly = !showsPoolOnly);

        summary = LobbyKit.CreateText(panel, "", -135, -300, 550, 44, 13, HorizontalAlignment.Left, color: LobbyKit.Dim);
        summary.Wrap = true;
        clear = LobbyKit.CreateIconButton(panel, "delete", ui.IsSmall ? 391 : 176, -300, 38, 38);
        clear.Clicked.Add(() =>
        {
            pool.Clear();
            Refresh();
        });
        ui.Tooltips.Add(clear, "Clear selected weapons");
        apply = CreateButton(6, "APPLY RANDOM", 310, -300, 200);
        // Null tells Choose to build the rule at the time of the press, from the pool as it then
        // is.
        apply.Clicked.Add(() => Choose(null));
        error = LobbyKit.CreateText(panel, "", 0, -337, 820, 26, 13, color: TooltipBar.Warning);

        InputField CreateSearch(float x, float y, float width) => LobbyKit.CreateInput(panel, "", x, y, width, 38, 80, 15, hint: "Search weapons...");

        // On a small screen the place alone decides, and the buttons form one column: place 3
        // stands at 205 - 70 * 3 = -5. On a large one the place is ignored and x, y and width
        // count.
        Button CreateButton(int place, string text, float x, float y, float width) =>
            ui.IsSmall ? LobbyKit.CreateButton(panel, text, -320, 205 - 70 * place, 190, 40, 14) : LobbyKit.CreateButton(panel, text, x, y, width, 38);

        Button CreateSwitch(int place, string text, float x, float y, float width, Action change)
        {
            Button button = CreateButton(place, text, x, y, width);
            // The change has to come first, since Refresh draws what the fields then say.
            button.Clicked.Add(() =>
            {
                change();
                Refresh();
            });
            return button;
        }
    }

    /// <summary>The weapon of that name, in any letters.</summary>
    public static WeaponPreset? Find(string name)
    {
        foreach (WeaponPreset weapon in WeaponPresetProvider.AllWeapons)
            if (weapon.name.Equals(name, StringComparison.OrdinalIgnoreCase)) return weapon;
        // Null means that no weapon of that name is there; ShowWeapons uses this to tell missing
        // ones.
        return null;
    }

    /// <param name="value">What is chosen so far: a weapon's name or a rule.</param>
    public void Open(string title, string value, Action<string> choose)
    {
        (this.title.Text, current, this.choose) = (title, value, choose);
        // Quietly, because the list would otherwise be built here from the previous pool.
        search.SetQuietly("");
        // Anything but a random rule leaves chance off, and then only the highlight depends on the
        // value.
        isRandom = LobbyWeaponRules.TryParseRandom(value, out isInclude, out string[] names);
        showsPoolOnly = false;
        pool.Clear();
        pool.AddRange(names);
        Dialog.Open();
        Refresh();
        // Refresh keeps the scroll position, so a list scrolled down last time is brought back to
        // its top here.
        list.Owner.GetInParents<ScrollView>()!.Position = 1;
        search.Focus();
    }

    /// <param name="value">None for chance, with its pool.</param>
    void Choose(string? value)
    {
        // An ArgumentException from the rule or from the callback ends up in the error line, and
        // the dialog stays open with its marks.
        try
        {
            choose(value ?? LobbyWeaponRules.RandomRule(isInclude, pool));
            Dialog.Close();
        }
        catch (ArgumentException refusal) { error.Text = refusal.Message; }
    }

    bool IsInPool(string name) => pool.Contains(name, StringComparer.OrdinalIgnoreCase);

    void Mark(string name)
    {
        // Switches the mark: if nothing was removed, the name was not there and is added. All
        // spellings go at once, so "Rifle" and "rifle" in a pool both vanish with one press.
        if (pool.RemoveAll(n => n.Equals(name, StringComparison.OrdinalIgnoreCase)) == 0) pool.Add(name);
        Refresh();
    }

    void Refresh()
    {
        LobbyKit.SetModeButton(random, isRandom);
        LobbyKit.SetModeButton(include, isRandom && isInclude);
        LobbyKit.SetModeButton(exclude, isRandom && !isInclude);
        LobbyKit.SetModeButton(selected, showsPoolOnly);
        // Repeated names count once, since a rule may bring the same weapon in twice.
        selected.GetInChildren<Label>()!.Text = $"SELECTED ({pool.Distinct(StringComparer.OrdinalIgnoreCase).Count()})";
        selected.Interactive = isRandom;
        clear.Interactive = isRandom && pool.Count > 0;
        // An empty pool is fine for excluding, where it leaves all weapons, but for including it
        // would leave none to draw from.
        apply.Interactive = isRandom && (!isInclude || pool.Count > 0);
        summary.Text = (isRandom, isInclude, pool.Count > 0) switch
        {
            (false, _, _) => "Choose a weapon, or select Random to edit its weapon pool.",
            (_, true, true) => "Only marked weapons will be used.",
            (_, true, false) => "Select weapons to include in the random pool.",
            (_, false, true) => "Marked weapons will be excluded.",
            _ => "No exclusions: Random will use all weapons."
        };
        error.Text = "";
        // Keeps the place in the list, so that marking a weapon far down does not jump to the top.
        ShowWeapons(toTop: false);
    }

    void ShowWeapons(bool toTop)
    {
        Clear(list);
        string wanted = search.Text.Trim();
        bool isAnyShown = false;
        // Pool names without a weapon get buttons of their own, as no weapon's button could unmark
        // them. The search applies to them too; the view of the pool alone needs no test, since
        // they all come from it.
        foreach (string name in pool.Distinct(StringComparer.OrdinalIgnoreCase))
        {
            if (!isRandom || Find(name) != null || !LobbySettingsGrid.Matches(name, wanted)) continue;
            Button missing = LobbyKit.CreateButton(list, $"REMOVE MISSING WEAPON: {name}", 0, 0, lineWidth - 20, 40, 13);
            Label label = missing.GetInChildren<Label>()!;
            (label.Tags, label.Overflow) = (false, TextOverflow.Ellipsis);
            missing.Clicked.Add(() => Mark(name));
            isAnyShown = true;
        }
        IEnumerable<WeaponPreset> shown = WeaponPresetProvider.AllWeapons.Where(w => LobbySettingsGrid.Matches(w.name, wanted) && (!showsPoolOnly || IsInPool(w.name)));
        // The line that says nothing was found is left out when a missing weapon's button already
        // stands in the list.
        AddWeapons(list, lineWidth, shown, !isAnyShown, (weapon, button) =>
        {
            LobbyKit.SetModeButton(button, isRandom ? IsInPool(weapon.name) : weapon.name.Equals(current, StringComparison.OrdinalIgnoreCase));
            button.Clicked.Add(() =>
            {
                if (isRandom) Mark(weapon.name);
                else Choose(weapon.name);
            });
        });
        if (toTop) list.Owner.GetInParents<ScrollView>()!.Position = 1;
    }

    // ---- Lists of weapons, also an arsenal's ----

    internal static void Clear(Transform list)
    {
        // Counting upwards relies on Remove leaving the children in place for now; if they went at
        // once, every second one would be skipped.
        for (int i = 0; i < list.ChildCount; i++)
        {
            // The one that was pressed just now is among them.
            list.Child(i).Owner.Active = false;
            list.Child(i).Owner.Remove();
        }
    }

    /// <summary>By the slots in which a body wears them.</summary>
    /// <param name="saysIfNone">Otherwise an empty list stays empty.</param>
    internal static void AddWeapons(Transform list, float width, IEnumerable<WeaponPreset> weapons, bool saysIfNone, Action<WeaponPreset, Button> added)
    {
        // The slot is also the index into the three categories, so it has to lie between 0 and 2.
        foreach (IGrouping<int, WeaponPreset> category in weapons.GroupBy(static w => w.slot).OrderBy(static c => c.Key))
        {
            // Reaching a first category proves that there are weapons, without going through the
            // sequence a second time.
            saysIfNone = false;
            AddLine(list, width, 30, categories[category.Key], 14, HorizontalAlignment.Left);
            // Seven weapons of a category make lines of 3, 3 and 1.
            foreach (WeaponPreset[] line in category.Chunk(InALine))
            {
                // In a width of 800 the weapons stand at about -267, 0 and 267, each about 257
                // wide. A shorter last line fills up from the left.
                Transform row = Box.Make("Weapons", list).At(0, 0, width, 76).Transform;
                for (int i = 0; i < line.Length; i++) added(line[i], AddWeapon(row, line[i], width / InALine * (i - 1), width / InALine - 10));
            }
        }
        if (saysIfNone) AddLine(list, width, 50, "NO WEAPONS FOUND", 16, HorizontalAlignment.Center);
    }

    /// <summary>A text by itself would take the height of its letters in the list.</summary>
    static void AddLine(Transform list, float width, float height, string text, float size, HorizontalAlignment alignment) =>
        LobbyKit.CreateText(Box.Make("Line", list).At(0, 0, width, height).Transform, text, 0, 0, width - 20, height, size, alignment, bold: true, color: LobbyKit.Warm);

    static Button AddWeapon(Transform row, WeaponPreset weapon, float x, float width)
    {
        Button button = LobbyKit.CreateButton(row, "", x, 0, width, 74);
        // Fractions of the button's width: the picture reaches from -0.47 to -0.17 and the name
        // from -0.14 to 0.47, so the two stay apart at any width.
        AddPicture(button.Transform, -0.32f * width, 0.3f * width, 56).Sprite = weapon.sprite;
        Label label = LobbyKit.CreateText(button.Transform, weapon.name, 0.165f * width, 0, 0.61f * width, 66, 14, tags: false);
        (label.Wrap, label.Overflow) = (true, TextOverflow.Ellipsis);
        LobbyKit.AddSounds(button.Owner);
        return button;
    }

    public static Image AddPicture(Transform parent, float x, float width, float height)
    {
        // The picture takes no hits, so that a press on it reaches the button below.
        Image picture = Box.Make("Weapon icon", parent).At(x, 0, width, height).Owner.Add<Image>();
        (picture.KeepAspect, picture.TakesHits) = (true, false);
        return picture;
    }
}
