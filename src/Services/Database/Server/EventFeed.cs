/*
 * Holds the unread bytes of one streamed answer between the code that adds events and the response
 * body that reads them. Add and AddText only append; Deliver then completes the pending read,
 * which goes back to the buffer and takes what fits. End lets the listener drain what is left
 * before the stream reports its end. The buffer, the pending reader and the end mark change only
 * under one lock.
 */
using System.Text;

namespace Velmoor.Services.Database.Server;

/// <summary>The body of a streamed answer: events come in at one end, the listener reads them at the other.</summary>
internal sealed class EventFeed(DatabaseRequest request, Action<EventFeed> onClosed) : Stream
{
    private const int MostWaitingBytes = 1 << 20;

    private readonly Lock _gate = new();
    private readonly MemoryStream _waiting = new();
    /// <summary>
    /// Set only while a read waits on an empty buffer. There is room for one, so reads must not
    /// overlap.
    /// </summary>
    private TaskCompletionSource? _reader;
    private bool _hasEnded;

    public DatabaseRequest Request => request;

    /// <summary>The value last sent, as JSON.</summary>
    public string? Sent { get; set; }

    public override bool CanRead => true;
    public override bool CanWrite => false;
    public override bool CanSeek => false;
    public override long Length => throw new NotSupportedException();
    public override long Position { get => throw new NotSupportedException(); set => throw new NotSupportedException(); }

    /// <summary>Lays an event ready; <see cref="Deliver"/> wakes the listener.</summary>
    public void Add(string name, string data) => AddText($"event: {name}\ndata: {data}\n\n");

    public void AddText(string text)
    {
        lock (_gate)
        {
            var bytes = Encoding.UTF8.GetBytes(text);
            // Text that would pass the limit is dropped whole and ends the feed; bytes already
            // waiting can still be read.
            if (_waiting.Length + bytes.Length > MostWaitingBytes) // nobody reads it; a listener who is only slow connects again
                _hasEnded = true;
            if (!_hasEnded)
                _waiting.Write(bytes);
        }
    }

    public void End()
    {
        lock (_gate)
            _hasEnded = true;
    }

    /// <summary>The listener goes on inside this call, so no lock may be held.</summary>
    public void Deliver()
    {
        TaskCompletionSource? reader;
        // Taking the reader out under the lock means each wait is completed by one Deliver only.
        // Without a reader, the text stays for the next read.
        lock (_gate)
            (reader, _reader) = (_reader, null);
        if (reader is not null)
            SameThread.Run(() => reader.TrySetResult());
    }

    public override async ValueTask<int> ReadAsync(Memory<byte> buffer, CancellationToken stop = default)
    {
        SameThread.FromHere();
        while (true)
        {
            TaskCompletionSource reader;
            lock (_gate)
            {
                // Looked at before the end mark, so that a last event such as a cancellation
                // arrives before the 0.
                if (_waiting.Length > 0)
                    return Take(buffer.Span);
                if (_hasEnded)
                    return 0;
                // Made under the same lock as the checks above, so text added just after them
                // finds a reader to wake.
                reader = _reader = new TaskCompletionSource(TaskCreationOptions.None); // goes on inside Deliver
            }

            await using var stopping = stop.Register(() => SameThread.Run(() => reader.TrySetCanceled(stop)));
            await reader.Task;
        }
    }

    public override Task<int> ReadAsync(byte[] buffer, int offset, int count, CancellationToken stop) =>
        ReadAsync(buffer.AsMemory(offset, count), stop).AsTask();

    public override int Read(byte[] buffer, int offset, int count) =>
        ReadAsync(buffer.AsMemory(offset, count)).AsTask().GetAwaiter().GetResult();

    public override void Flush()
    {
    }

    public override long Seek(long offset, SeekOrigin origin) => throw new NotSupportedException();
    public override void SetLength(long value) => throw new NotSupportedException();
    public override void Write(byte[] buffer, int offset, int count) => throw new NotSupportedException();

    protected override void Dispose(bool disposing)
    {
        // Ending comes before waking, so a pending read finds the end instead of waiting again.
        End();
        Deliver();
        onClosed(this);
        base.Dispose(disposing);
    }

    private int Take(Span<byte> buffer)
    {
        var bytes = _waiting.GetBuffer().AsSpan(0, (int)_waiting.Length);
        var count = Math.Min(bytes.Length, buffer.Length);
        bytes[..count].CopyTo(buffer);
        // With 10 bytes waiting and room for 4, bytes 4 to 9 move to 0 to 5 and the length becomes
        // 6, where the next text is appended.
        bytes[count..].CopyTo(bytes); // what didn't fit moves to the front
        _waiting.SetLength(bytes.Length - count);
        _waiting.Position = _waiting.Length;
        return count;
    }
}
