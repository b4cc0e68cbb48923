/*
 * Gives a dead player who may swap a button when no body to take is in view. UpdateSwapUi, called
 * from Show, looks for visible targets at intervals, switches the button and the list, and has
 * RefreshSwapEntries rebuild the entries when the targets change. A tap on an entry goes to
 * SelectSwapTarget, which takes the body over. With no swaps left, or nobody to take, Reform
 * presses the reform key instead.
 */
using Vornak.Engine.Interface;
using static Vornak.Mobile.TouchParts;

namespace Vornak.Mobile;

// The dead player takes over a body that is not in the picture, or pulls a new one together.
public sealed partial class VornakMobileControls
{
    const int MostTargets = 6;

    /// <summary>Unscaled seconds.</summary>
    const float VisibleInterval = 0.25f, RefreshInterval = 0.5f;

    SceneObject swapListButton = null!;
    PlainLabel swapButtonText = null!;
    Box swapListPanel = null!, swapListEntries = null!;
    bool swapListOpen, cachedNoVisibleTargets;
    double nextSwapRefresh, nextVisibleCheck;

    /// <summary>Whom the entries stand for.</summary>
    readonly List<BodyScript> listed = [];

    void BuildSwapUi()
    {
        swapButtonText = MakeButton("Swap List Button", safeArea.Transform, "SWAP LIST", 22, new(0.08f, 0.12f, 0.17f, 0.96f), new(0.25f, 0.9f, 1, 0.9f), OpenSwapList);
        swapListButton = swapButtonText.Transform.Parent!.Owner;
        swapListButton.Get<Box>()!.Pin(new(0.5f, 0), new(0, 72), new(270, 82));
        (swapListPanel, Transform card) = MakePanel("Mobile Swap List", safeArea.Transform, 0.8f, "Swap Card", new(620, 650),
            new(0.025f, 0.045f, 0.07f, 0.98f), new(0.2f, 0.85f, 1, 0.85f));
        MakeTitle(card, "SWAP LIST / 스왑 목록", 28, 24, new(560, 60));
        swapListEntries = FullRect("Entries", card).Fill(new(30, 94, 30, 92));
        PlainLabel close = CreateOption(card, -274, CloseSwapList);
        close.Text = "CLOSE / 닫기";
        close.Transform.Parent!.Owner.Get<Box>()!.Size = new(300, 64);
    }

    // ---- Whom ----

    /// <summary>The player is dead and may go on in somebody else.</summary>
    public static bool IsWaitingForSwap() =>
        QVInputDriver.IsWaitingForSwap() && GameManager.main is { gameType: 0, canSwap: true }
        && !PlayerScript.player!.missFinished && GameHooks.MayTakeBody.Call();

    /// <summary>The nearest first.</summary>
    public static List<BodyScript> FindSwapTargets(bool visibleOnly)
    {
        // With no swaps left the result is empty even if bodies are in view. The check for visible
        // targets then finds none, which brings up the button, worded for reforming.
        if (!IsWaitingForSwap() || GameManager.main.swapAmount <= 0) return [];
        BodyScript own = PlayerScript.player!.bodyScript;
        Vector2 from = SwapTargetPosition(own);
        return [.. Find.All<BodyScript>()
            .Where(body => body != own && body is { swappable: true, isAlive: true } && (!visibleOnly || IsInView(SwapTargetPosition(body))))
            .OrderBy(body => Vector2.DistanceSquared(SwapTargetPosition(body), from))];
    }

    /// <summary>
    /// View coordinates run from 0 to 1 across the picture. Without a camera the pattern fails and
    /// nobody counts as in view.
    /// </summary>
    static bool IsInView(Vector2 place) =>
        Camera.Main?.WorldToView(place) is { X: >= 0 and <= 1, Y: >= 0 and <= 1 };

    /// <summary>
    /// Measured at the torso where there is one, so that distance, visibility and the simulated tap
    /// all use the same point.
    /// </summary>
    static Vector2 SwapTargetPosition(BodyScript body) => (body.mainTorso?.Transform ?? body.Transform).Position;

    // ---- Every frame ----

    void UpdateSwapUi(bool mobile)
    {
        bool isWaiting = mobile && IsWaitingForSwap();
        // Clearing both flags here keeps a list left open from coming back at the next death.
        if (!isWaiting) swapListOpen = cachedNoVisibleTargets = false;
        else if (Time.UnscaledNow >= nextVisibleCheck)
        {
            nextVisibleCheck = Time.UnscaledNow + VisibleInterval;
            // Whoever is in the picture can be tapped.
            cachedNoVisibleTargets = FindSwapTargets(visibleOnly: true).Count == 0;
        }
        swapListButton.Active = cachedNoVisibleTargets && !settingsOpen && !swapListOpen;
        // Settings cover the list without closing it: swapListOpen stays set, and the list returns
        // when they close.
        swapListPanel.Owner.Active = swapListOpen && !settingsOpen;
        // Leaves only after the button and the panel have been switched off. Past this point
        // IsWaitingForSwap has held, so GameManager.main is not null.
        if (!isWaiting) return;
        swapButtonText.Text = (VornakLocalizationRuntime.IsKorean, GameManager.main.swapAmount > 0) switch
        {
            (true, true) => "스왑 목록",
            (true, false) => "재구성",
            (false, true) => "SWAP LIST",
            _ => "REFORM",
        };
        if (!swapListOpen || Time.UnscaledNow < nextSwapRefresh) return;
        nextSwapRefresh = Time.UnscaledNow + RefreshInterval;
        RefreshSwapEntries();
    }

    void RefreshSwapEntries()
    {
        List<BodyScript> targets = FindSwapTargets(visibleOnly: false);
        if (targets.Count > MostTargets) targets.RemoveRange(MostTargets, targets.Count - MostTargets);
        Transform entries = swapListEntries.Transform;
        // An unchanged list in the same order keeps its entries. The child count matters when
        // there are no targets: an empty list equals the empty listed at first, and without that
        // test the reform entry would never be made.
        if (entries.ChildCount > 0 && targets.SequenceEqual(listed)) return;
        listed.Clear();
        listed.AddRange(targets);
        // Goes from the last child down, so that a removal does not shift the ones still to come.
        for (int i = entries.ChildCount - 1; i >= 0; i--) entries.Child(i).Owner.RemoveNow();
        if (targets.Count == 0)
        {
            CreateSwapEntry(VornakLocalizationRuntime.IsKorean ? "재구성" : "REFORM", 0, Reform);
            return;
        }
        // Up to four entries start at 130, more at 180, each 70 below the one before. Four stand
        // at 130, 60, -10 and -80; six end at -170.
        float top = targets.Count < 5 ? 130 : 180;
        for (int i = 0; i < targets.Count; i++)
        {
            BodyScript target = targets[i];
            string name = target.characterName.Length > 0 ? target.characterName : $"TARGET {i + 1}";
            // The entry holds on to the body itself, not its index, so a tap still means the body
            // it was made for.
            CreateSwapEntry(name, top - 70 * i, () => SelectSwapTarget(target));
        }
    }

    void CreateSwapEntry(string name, float y, Action action)
    {
        PlainLabel label = MakeButton("Swap Entry", swapListEntries.Transform, name, 20, new(0.06f, 0.12f, 0.18f, 0.96f), new(0.4f, 0.9f, 1, 0.7f), action);
        label.Transform.Parent!.Owner.Get<Box>()!.Pin(Centre, new(0, y), new(500, 58));
    }

    // ---- What the player does ----

    void OpenSwapList()
    {
        // With no swaps left there is nothing to list, so the same button reforms at once.
        if (IsWaitingForSwap() && GameManager.main.swapAmount <= 0)
        {
            Reform();
            return;
        }
        swapListOpen = true;
        // Makes the refresh due at once; with listed emptied as well, entries for targets are
        // built anew at each opening.
        nextSwapRefresh = 0;
        listed.Clear();
        VornakHaptics.Confirm();
    }

    void CloseSwapList()
    {
        swapListOpen = false;
        VornakHaptics.UiTick();
    }

    void Reform()
    {
        QVInput.PulseVirtualKey(GameHooks.ReformKey.Call(), 2);
        swapListOpen = false;
        VornakHaptics.Confirm();
    }

    void SelectSwapTarget(BodyScript target)
    {
        // Entries can be up to half a second old, so the body may have died or the wait may have
        // ended since; such a tap does nothing and the list stays open.
        if (target == null || target is not { isAlive: true, swappable: true } || !IsWaitingForSwap()) return;
        GameManager game = GameManager.main;
        // Takes the body directly through its first limb. If it has no limbs, or the swaps have
        // run out since the list was made, the pointer is put on the body and the left mouse
        // button pulsed, as if the player had tapped it.
        if (game.swapAmount > 0 && target.limbs.Count > 0) game.TakeBody(target.limbs[0]);
        else if (Camera.Main is { } camera)
        {
            Vector2 place = camera.WorldToScreen(SwapTargetPosition(target));
            QVInput.SetVirtualMousePosition(place.X, place.Y);
            QVInput.PulseVirtualKey(Key.Mouse0, 2);
        }
        swapListOpen = false;
        VornakHaptics.Confirm();
    }
}
