using CsCheck;
using Xunit;

namespace Loam.ECS.Tests;

public sealed unsafe class MemoryAllocatorTests
{
    /// <summary>Live blocks with the byte that fills each of them.</summary>
    sealed class Model(bool alone = true)
    {
        readonly List<(MemPtr place, uint size, byte fill)> blocks = [];
        byte nextFill;

        public void Step(ref MemoryAllocator allocator, (int kind, int pick, uint size) step)
        {
            int index = blocks.Count == 0 ? 0 : step.pick % blocks.Count;
            if (step.kind < 5 || blocks.Count == 0)
            {
                Fill(ref allocator, allocator.Alloc(step.size), step.size, blocks.Count);
            }
            else if (step.kind < 7)
            {
                var block = blocks[index];
                var moved = allocator.ReAlloc(block.place, step.size);
                AssertFilled(ref allocator, moved, Math.Min(block.size, step.size), block.fill);
                Fill(ref allocator, moved, Math.Max(block.size, step.size), index);
            }
            else
            {
                Assert.True(allocator.Free(blocks[index].place));
                if (alone)
                    Assert.False(allocator.Free(blocks[index].place));
                blocks.RemoveAt(index);
            }
        }

        public void Check(ref MemoryAllocator allocator)
        {
            foreach (var (place, size, fill) in blocks)
                AssertFilled(ref allocator, place, size, fill);
        }

        public Model Copy()
        {
            var copy = new Model { nextFill = nextFill };
            copy.blocks.AddRange(blocks);
            return copy;
        }

        void Fill(ref MemoryAllocator allocator, MemPtr place, uint size, int index)
        {
            var block = (place, size, ++nextFill);
            new Span<byte>(allocator.GetPtr(place), (int)size).Fill(nextFill);
            if (index == blocks.Count)
                blocks.Add(block);
            else
                blocks[index] = block;
        }

        static void AssertFilled(ref MemoryAllocator allocator, MemPtr place, uint size, byte fill) =>
            Assert.Equal(-1, new ReadOnlySpan<byte>(allocator.GetPtr(place), (int)size).IndexOfAnyExcept(fill));
    }

    static readonly Gen<(int, int, uint)[]> steps = Gen.Select(
        Gen.Int[0, 9],
        Gen.Int[0, 10_000],
        Gen.Frequency((8, Gen.UInt[0, 300]), (2, Gen.UInt[0, 60_000]))
    ).Array[50, 600];

    /// <summary>Reading the image back checks all blocks, and finds damage that other steps miss.</summary>
    static byte[] Image(ref MemoryAllocator allocator)
    {
        var writer = new StreamBufferWriter(0);
        allocator.Serialize(ref writer);
        byte[] image = writer.ToArray();
        writer.Dispose();
        return image;
    }

    static void Read(ref MemoryAllocator allocator, byte[] image)
    {
        var reader = new StreamBufferReader(image);
        try
        {
            allocator.Deserialize(ref reader);
        }
        finally
        {
            reader.Dispose();
        }
    }

    [Fact]
    public void BlocksKeepTheirBytesThroughLoadCopyAndRestore() =>
        steps.Sample(
            all =>
            {
                MemoryAllocator allocator = default,
                    stored = default,
                    read = default;
                allocator.Initialize(2, 20_000, NativeKind.Persistent, ignoreSizeRestrictions: true);
                var model = new Model();
                int half = all.Length / 2;
                foreach (var step in all[..half])
                    model.Step(ref allocator, step);
                stored.CopyFrom(allocator);
                var storedModel = model.Copy();
                foreach (var step in all[half..])
                    model.Step(ref allocator, step);
                model.Check(ref allocator);
                storedModel.Check(ref stored);
                byte[] end = Image(ref allocator);

                // Back to the middle and forward again: the same places, the same bytes.
                allocator.CopyFrom(stored);
                foreach (var step in all[half..])
                    storedModel.Step(ref allocator, step);
                storedModel.Check(ref allocator);
                Read(ref read, end);
                model.Check(ref read);
                allocator.version = read.version;
                Assert.Equal(Image(ref read), Image(ref allocator));

                allocator.Dispose();
                stored.Dispose();
                read.Dispose();
            },
            iter: 200
        );

    [Fact]
    public void DamagedImagesAreRefusedAndChangeNothing()
    {
        MemoryAllocator allocator = default,
            target = default;
        allocator.Initialize(2, 400, NativeKind.Persistent, ignoreSizeRestrictions: true);
        target.Initialize(2, 400, NativeKind.Persistent, ignoreSizeRestrictions: true);
        var kept = target.Alloc(8);
        var freed = allocator.Alloc(40);
        allocator.Alloc(24);
        allocator.Alloc(500);
        allocator.Free(freed);
        byte[] image = Image(ref allocator);

        // Payload bytes are free to change, and so are sizes that only say how large later zones will be.
        int refused = 0;
        for (int at = 0; at < image.Length; at++)
        {
            byte[] damaged = [.. image];
            damaged[at] ^= 0x80;
            try
            {
                Read(ref target, damaged);
                target.Alloc(4000);
            }
            catch (InvalidDataException)
            {
                refused++;
            }
            Assert.Throws<InvalidDataException>(() => Read(ref target, image[..at]));
        }
        Assert.True(refused > 150, $"{refused} damaged images were refused");
        Assert.True(kept.IsValid && target.isValid);
        allocator.Dispose();
        target.Dispose();
    }

    [Fact]
    public void ThreadsShareOneAllocator()
    {
        var allocators = new MemoryAllocator[1];
        allocators[0].Initialize(1, 2000, NativeKind.Persistent, ignoreSizeRestrictions: true);
        Parallel.For(
            0,
            8,
            thread =>
            {
                // Another thread may own a released block a moment later.
                var model = new Model(alone: false);
                var random = new Random(thread);
                for (int i = 0; i < 3000; i++)
                    model.Step(ref allocators[0], (random.Next(10), random.Next(10_000), (uint)random.Next(300)));
                model.Check(ref allocators[0]);
            }
        );
        Read(ref allocators[0], Image(ref allocators[0]));
        allocators[0].Dispose();
    }
}
