/*
 * Remembers how many skill slots are unlocked, counts again on party or mission progress, and
 * plays a hint when the number has grown.
 */
using Velmoor.Game.Heroes.Records;
using Velmoor.Game.Missions.Records;
using Velmoor.Game.Ui;

namespace Velmoor.Game.Heroes.Views.Skills;

/// <summary>Tells of each skill slot that opens, with a level or a quest.</summary>
internal sealed class SkillSlotNews : Component
{
    private int _count;

    protected override void OnActivated()
    {
        // Counted before subscribing, so slots that are already open are not announced.
        _count = SkillSlots.GetUnlockedSkillSlotCount();
        PartySaveData.OnPartySaveChanged += TellIfRisen;
        MainMissionSaveData.OnMainMissionProgressChanged += TellIfRisen;
    }

    protected override void OnDeactivated()
    {
        PartySaveData.OnPartySaveChanged -= TellIfRisen;
        MainMissionSaveData.OnMainMissionProgressChanged -= TellIfRisen;
    }

    private void TellIfRisen()
    {
        var before = _count;
        // Stored after a fall too: 4, 3, 4 tells of the last step. A jump from 3 to 5 gives one
        // message.
        _count = SkillSlots.GetUnlockedSkillSlotCount();
        if (_count > before)
            HintViewManager.PlayMessage("SkillSlotOpened");
    }
}
