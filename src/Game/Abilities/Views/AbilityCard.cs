/*
 * Shows one source at a time: an ability, a buff, a core rune buff that the card times itself, or
 * a skill buff whose owner passes in the numbers. Each binding method first calls Reset, which
 * drops the source before it. RefreshView runs every frame, picks the source and passes its
 * numbers to ShowStacks, ShowTime and ShowValue, which rewrite a label only when its content
 * changes.
 */
using QV.Buffs;
using QV.GameActors;
using Velmoor.Engine.Sprites;
using Velmoor.Engine.Tweens;
using Velmoor.Engine.Ui;
using Velmoor.Game.Abilities.Rows;
using Velmoor.Game.Actors;
using Velmoor.Game.Gear;
using Velmoor.Game.Ui;
using Velmoor.Game.Ui.Widgets;

namespace Velmoor.Game.Abilities.Views;

/// <summary>One running effect of the hero: its icon drains with its time, and numbers tell stacks, seconds and value.</summary>
public sealed class AbilityCard : Component
{
    public const float Side = 112f;

    /// <summary>
    /// In seconds. A rune buff given 0 still runs for 0.1, so its full time is never 0.
    /// </summary>
    private const float ShortestRuneBuff = 0.1f;

    private float _runeDuration;
    private float _runeExpiresAt;

    // What the labels say. They are written only when it changes, since cards are refreshed every frame.
    private int? _shownStacks;
    /// <summary>
    /// The time as displayed, in tenths of a second, so most frames leave the text alone.
    /// </summary>
    private int? _shownTenths;
    private (float Value, string Prefix, string Suffix)? _shownValue;
    /// <summary>
    /// The stat value of the row last shown, worked out again only when another row object comes.
    /// </summary>
    private (QvBuffData? Row, float Value, string Suffix) _valueOfRow;

    public required Image icon { get; init; }
    public required Image iconFill { get; init; }
    public required Label stackCount { get; init; }
    public required Label duration { get; init; }
    public required Label specialValue { get; init; }

    public Ability? ability { get; private set; }
    public Buff? buff { get; private set; }
    public bool IsCoreRuneBuff { get; private set; }

    protected override void OnActivated()
    {
        RefreshView();
        Pop();
    }

    protected override void OnFrameUpdate() => RefreshView();

    public void Bind(Ability shown)
    {
        Reset(shown.abilityData.GetIcon());
        ability = shown;
        RefreshView();
    }

    public void Bind(Buff shown)
    {
        Reset(shown.RootBuffData?.GetIcon());
        buff = shown;
        RefreshView();
    }

    /// <summary>For what keeps its own time: call it again whenever that has changed.</summary>
    public void BindSkillBuff(Sprite? picture, float totalSeconds, float remainingSeconds)
    {
        // Leaves no source behind, so RefreshView finds nothing to do and these numbers stay until
        // the next call.
        Reset(picture);
        ShowStacks(null);
        ShowValue(null);
        ShowTime(remainingSeconds, totalSeconds);
        Object.Active = true;
    }

    /// <summary>It counts down by itself, and hides at 0.</summary>
    /// <param name="value">Percent.</param>
    public void BindCoreRuneBuff(Sprite? picture, int value, float durationSeconds)
    {
        Reset(picture);
        IsCoreRuneBuff = true;
        _runeDuration = MathF.Max(durationSeconds, ShortestRuneBuff);
        _runeExpiresAt = Time.Now + _runeDuration;
        ShowStacks(null);
        ShowValue((value, "+", "%"));
        // The end time and labels are set before this, so a refresh on activation already finds
        // the new buff.
        Object.Active = true;
        RefreshView();
    }

    public void EndCoreRuneBuff()
    {
        // A card that has since been bound to something else is not hidden by a late call.
        if (!IsCoreRuneBuff)
            return;

        IsCoreRuneBuff = false;
        Object.Active = false;
    }

    public void RefreshView()
    {
        if (IsCoreRuneBuff && Time.Now >= _runeExpiresAt)
            EndCoreRuneBuff();
        else if (IsCoreRuneBuff)
            ShowTime(_runeExpiresAt - Time.Now, _runeDuration);
        else if (buff is { RootBuffData: KivBuffData row })
            RefreshBuff(buff, row);
        else if (ability is not null)
            RefreshAbility(ability);
    }

    /// <summary>
    /// The _shown fields are kept on purpose: they describe the text still in the labels, so the
    /// next comparison holds.
    /// </summary>
    private void Reset(Sprite? picture)
    {
        (ability, buff, IsCoreRuneBuff) = (null, null, false);
        icon.Sprite = iconFill.Sprite = picture ?? Sprite.None;
    }

    private void RefreshBuff(Buff shown, KivBuffData row)
    {
        // Another row may supply the cap and value to display, while time and suffix come from the
        // buff's own row.
        var stackRow = row.DisplayStackDefinition?.Invoke() ?? row;
        var stacks = row.IndependentStackTimers ? 1 : shown.CurrentStacks;
        var source = shown.SourceActor as GameActor ?? shown.Receiver as GameActor;
        if (_valueOfRow.Row != stackRow)
            _valueOfRow = ValueOf(stackRow, row.ValueSuffix);

        // ShowStackCount decides if it is set; otherwise only a cap of 1 hides the number, so 0,
        // which is unlimited, shows it. Stacks with timers of their own show no count and the
        // value of one.
        ShowStacks(!row.IndependentStackTimers && (row.ShowStackCount ?? stackRow.MaxStacks != 1) ? stacks : null);
        ShowTime(shown.HasDuration ? shown.RemainingDuration : null, BuffDefinitionResolver.ResolveDuration(row, source));
        // The value is for all stacks: 5 each with 3 stacks reads 15.
        ShowValue(_valueOfRow.Value == 0 ? null : (_valueOfRow.Value * stacks, "", _valueOfRow.Suffix));
    }

    /// <summary>A row without a suffix of its own is written as the player counts its stat.</summary>
    private static (QvBuffData, float, string) ValueOf(QvBuffData row, string suffix)
    {
        var value = row.StatTag.Length > 0 ? row.GetStatValue() : 0;
        // A suffix of its own leaves the number as it is, without the conversions below.
        if (value == 0 || suffix.Length > 0)
            return (row, value, suffix);
        // 100 is no change, so 120 reads 20% and 80 reads -20%.
        if (row.GetCalculationType() == CalculationType.Multiply)
            return (row, value - 100, "%");
        return (row, StringConst.IsInTenths(row.StatTag) ? value / 10f : value, StringConst.ShouldDisplayAsPercent(row.StatTag) ? "%" : "");
    }

    private void RefreshAbility(Ability shown)
    {
        var row = shown.abilityData;
        ShowStacks(row.MaxStack is 0 or 1 ? null : shown.stackCount);
        ShowTime(shown.FullDuration > 0f ? shown.timeRemain : null, shown.FullDuration);
        ShowValue(shown.abilityBuffValue == 0 ? null : (shown.abilityBuffValue, "", row.ValueSuffix));
    }

    private void ShowStacks(int? stacks)
    {
        stackCount.Object.Active = stacks is not null;
        // A comparison with null is false, so the first count doesn't pop. Going from 2 to 3 pops;
        // from 3 to 2 only the text changes.
        if (stacks > _shownStacks)
            Pop();
        if (stacks != _shownStacks)
            stackCount.Text = $"{stacks}";
        _shownStacks = stacks;
    }

    /// <param name="remaining">Null for what lasts.</param>
    private void ShowTime(float? remaining, float full)
    {
        duration.Object.Active = remaining is not null;
        // What lasts keeps a full icon. With 6 of 8 seconds left the amount is 0.75, and a full
        // time of 0 gives an empty icon instead of a division by zero.
        iconFill.Fill = iconFill.Fill with { Amount = remaining is null ? 1f : full > 0f ? Math.Clamp(remaining.Value / full, 0f, 1f) : 0f };

        var seconds = MathF.Max(0f, remaining ?? 0f);
        // Above one second whole seconds are kept, below it tenths: 7.4 becomes 70 and reads 7,
        // 0.46 becomes 5 and reads 0.5.
        var tenths = seconds > 1f ? (int)MathF.Round(seconds) * 10 : (int)MathF.Round(seconds * 10f);
        if (tenths != _shownTenths)
            duration.Text = tenths >= 10 ? $"{tenths / 10}" : PlayerCulture.Write($"{tenths / 10f:F1}");
        _shownTenths = tenths;
    }

    private void ShowValue((float Value, string Prefix, string Suffix)? value)
    {
        specialValue.Object.Active = value is not null;
        // Number, prefix and suffix are compared together, so a change of suffix alone rewrites
        // the text too.
        if (value != _shownValue)
            specialValue.Text = PlayerCulture.Write($"{value?.Prefix}{value?.Value:0.#}{value?.Suffix}");
        _shownValue = value;
    }

    private void Pop()
    {
        // A punch cut off midway would leave the card at an odd size, so the scale returns to 1
        // before the next one starts.
        Tween.KillAll(Transform);
        Transform.LocalScale = Vector3.One;
        Transform.PunchScale(new Vector3(0.2f, 0.2f, 0f), 0.25f, swings: 4).Unscaled();
    }

    [Template("AbilityCard")]
    private static void Build(SceneObject root)
    {
        root.Add(new Panel { Look = Palette.Chip with { Radius = 27f }, CatchesPointer = false }).Sized(Side, Side);
        // Two copies of the icon share one spot. ShowTime changes only the fill of the second, and
        // the dim one shows where that has drained.
        var drained = Kit.Icon(root, "Icon", null, 84f).At(Spot.Center);
        drained.Color = Color.Hex(0x857A9E, 150);
        var left = Kit.Icon(root, "Fill", null, 84f).At(Spot.Center);
        (left.Shadow, left.Fill) = (Color.Clear, new Fill(1f, FillSide.Bottom));
        root.Add(new AbilityCard
        {
            icon = drained,
            iconFill = left,
            stackCount = Number("Stacks", 36f, Palette.Gold).At(Spot.TopRight, 4f, 12f),
            duration = Number("Seconds", 30f, Palette.Cream).At(Spot.BottomRight, -4f, -4f),
            specialValue = Number("Value", 28f, Color.Hex(0xB6F07A)).At(Spot.TopLeft, 4f, 8f),
        });

        // The empty text agrees with the null that the _shown fields start with, so the first real
        // value counts as a change.
        Label Number(string name, float size, Color color) =>
            Kit.Label(root, name, "", Letters.Caption with { Size = size, Wrap = false }, color, outline: 3.5f).Sized();
    }
}
